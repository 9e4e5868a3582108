import { computed, reactive, watch } from 'vue'
import { Route, setParams } from '@/core/router/router'
import type { UsersRanking } from '@/services/metrics/records'
import { Stats } from '@/services/metrics/ranking'
import { useFigures } from '@/components/metrics/figures'

const names = ['page', 'count', 'sortBy', 'filterBy', 'startDate', 'endDate', 'byLevels', 'onlyEmployees']

/** Everybody with their figures, as the address asks for them. */
export function useUserFigures() {
  const state = Route.name
  let last: Record<string, unknown> = {}
  const query = computed(() => {
    // On the way to another screen, its parameters are not this one's.
    if (Route.name === state) last = Object.fromEntries(names.map((name) => [name, Route.params[name] ?? undefined]))
    return last
  })
  const figures = useFigures(async (): Promise<UsersRanking> => {
    const answer = await Stats.getUsersRanking(query.value)
    // Reactive, because points can be corrected in the list.
    return { ...answer, users: reactive(answer.users ?? []) }
  })
  watch(
    () => JSON.stringify(query.value),
    () => figures.refresh(),
    { immediate: true },
  )
  return {
    query,
    figures,
    /** Whatever is narrowed or sorted begins with the first page. */
    change: (params: Record<string, unknown>) => setParams({ page: 1, ...params }),
  }
}

/** The first press puts the highest first, each further one turns the order round. */
export function getNextSorting(code: number, current?: string | null) {
  const [currentCode, direction] = (current ?? '').split(':')
  if (currentCode !== String(code)) return `${code}:desc`
  return `${code}:${direction === 'asc' ? 'desc' : 'asc'}`
}
