import { toClock, fromClock, type DateInput } from '@/core/moments'
import dayjs from 'dayjs'
import isoWeek from 'dayjs/plugin/isoWeek'
import type { CustomSlot } from './records'

dayjs.extend(isoWeek)

const isSameWeek = (one: DateInput, other: DateInput) =>
  toClock(one).startOf('isoWeek').isSame(toClock(other).startOf('isoWeek'))

/** The start or end of the week. It begins on Monday in every language. */
export const getWeekLimit = (date: DateInput, isStart: boolean) =>
  fromClock(isStart ? toClock(date).startOf('isoWeek') : toClock(date).endOf('isoWeek'))

/** Key of the text that says what is missing. For an existing slot, only the fields of the booking are checked. */
export function findMissing(form: CustomSlot, { hasUser, exists }: { hasUser: boolean; exists: boolean }) {
  const { title, description, user, track, startsAt, endsAt, deadline } = form
  if (!exists && !(track && startsAt && endsAt && deadline)) return 'TRACK_AND_DATES_NEEDED'
  if ((exists || hasUser) && !(title?.trim() && description?.trim() && user)) return 'ALL_FIELDS_NEEDED'
  return exists || isSameWeek(startsAt, endsAt) ? null : 'SLOT_DATE_SAME_WEEK'
}
