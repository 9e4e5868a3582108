import { computed } from 'vue'
import { tell } from '@/core/alert/questions'
import { getAwaited } from '@/core/router/moves'
import { go, isWithin, Route } from '@/core/router/router'
import { User } from '@/core/user/user'
import type { SlotStatus } from '@/services/slots/records'
import { addWeeks, getWeek, isSameWeek, type Week } from '@/services/slots/weeks'

/** What the address narrows the list to. */
export interface Filters extends Week {
  track: number | null
  status: SlotStatus | null
  /** The reader's id, to list only their own slots. */
  user: number | null
  searchUserId: number | null
}

export function readFilters(): Filters {
  const { track = null, week, year, status = null, user = null, searchUserId = null } = Route.params
  return { track, status, user, searchUserId, ...(week && year ? { week, year } : getWeek()) }
}

const list = 'auth.slots'

/** Every change makes the list anew; what isn't named stays. */
export const filterBy = (changes: Partial<Filters>) => go(list, { ...getAwaited(list), ...changes }, { inherit: true })

export const isFiltered = (filters: Filters) =>
  Boolean(filters.track || filters.user || filters.status) || !isSameWeek(filters, getWeek())

/** Back, on, or with 0 to the current week. */
export const stepWeeks = (filters: Filters, step: number) =>
  filterBy(step ? addWeeks({ ...filters, ...getAwaited(list) }, step) : getWeek())

/** Only one's own slots, or those of a contributor that somebody looks for: never both. */
export function filterByUser(filters: Filters, wantedId?: number) {
  const { user, searchUserId } = { ...filters, ...getAwaited(list) }
  if (user) return filterBy({ user: null })
  if (wantedId) return filterBy({ searchUserId: wantedId })
  if (searchUserId) return tell('TRACKS_NO_USER_AND_SEARCH_USER', 2500)
  return filterBy({ user: User.getUserObject()!.id })
}

/** The slot whose page is open beside the list. */
export const openSlotId = computed(() => (isWithin('auth.slots.slot') ? Number(Route.params.slot) : null))
