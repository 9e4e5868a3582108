import { toClock, toMoment, fromClock, type DateInput } from '@/core/moments'
import { t } from '@/core/translations/translate'
import dayjs from 'dayjs'
import isoWeek from 'dayjs/plugin/isoWeek'
import { findWrongEnd } from '@/services/period'
import type { CustomSlot } from './records'

dayjs.extend(isoWeek)

const sameWeek = 'SLOT_DATE_SAME_WEEK'
const isSameWeek = (one: DateInput, other: DateInput) =>
  toClock(one).startOf('isoWeek').isSame(toClock(other).startOf('isoWeek'))

/** The start or end of the week. It begins on Monday in every language. */
export const getWeekLimit = (date: DateInput, isStart: boolean) =>
  fromClock(isStart ? toClock(date).startOf('isoWeek') : toClock(date).endOf('isoWeek'))

const findWrongTime = (start: DateInput, end: DateInput) =>
  Boolean(start) && (isSameWeek(start, end) ? findWrongEnd(start, end) : sameWeek)

/** Deadlines count from the full hour. One that has passed would end the slot at once, and nobody could undo that. */
export function getFirstDeadline(startsAt?: CustomSlot['startsAt']) {
  const next = toMoment().add(1, 'hour').startOf('hour')
  return startsAt && toMoment(startsAt).isAfter(next) ? startsAt : next.toDate()
}

/** The start or the end may have moved since it was chosen. */
function findWrongDeadline({ startsAt, endsAt, deadline }: CustomSlot) {
  const show = (date: DateInput) => ({ date: toClock(date).format('L HH:mm') })
  const first = getFirstDeadline(startsAt)
  if (toMoment(deadline).isBefore(toMoment(first))) return t('UI_DATE_FROM', show(first))
  return Boolean(endsAt) && toMoment(deadline).isAfter(toMoment(endsAt)) && t('UI_DATE_UNTIL', show(endsAt))
}

interface Kind {
  hasUser: boolean
  exists: boolean
}

/** What is missing, by field. For an existing slot, only the fields of the booking are checked. */
export function findMissing(form: CustomSlot, { hasUser, exists }: Kind) {
  const { title, description, user, track, startsAt, endsAt, deadline } = form
  const isBooked = exists || hasUser
  return {
    track: !exists && !track && 'UI_MAKE_CHOICE',
    startsAt: !exists && !startsAt && 'UI_FILL_IN',
    endsAt: !exists && (endsAt ? findWrongTime(startsAt, endsAt) : 'UI_FILL_IN'),
    deadline: !exists && (deadline ? findWrongDeadline(form) : 'UI_FILL_IN'),
    title: isBooked && !title?.trim() && 'UI_FILL_IN',
    description: isBooked && !description?.trim() && 'UI_FILL_IN',
    user: isBooked && !user && 'UI_MAKE_CHOICE',
  }
}

/** Says it in one sentence. */
export function describeMissing(form: CustomSlot, kind: Kind) {
  const { track, startsAt, endsAt, deadline, ...booking } = findMissing(form, kind)
  if (track || [startsAt, endsAt, deadline].includes('UI_FILL_IN')) return 'TRACK_AND_DATES_NEEDED'
  return Object.values(booking).some(Boolean) ? 'ALL_FIELDS_NEEDED' : endsAt || deadline || null
}
