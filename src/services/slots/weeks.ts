import dayjs, { type Dayjs } from 'dayjs'
import isoWeek from 'dayjs/plugin/isoWeek'
import utc from 'dayjs/plugin/utc'
import { toClock, type DateInput } from '@/core/moments'

dayjs.extend(utc)
dayjs.extend(isoWeek)

/**
 * An ISO week: it begins on Monday and belongs to the year of its Thursday. So the first days of January may belong to
 * the last week of the year before.
 */
export interface Week {
  week: number
  year: number
}

const toWeek = (day: Dayjs): Week => ({ week: day.isoWeek(), year: day.isoWeekYear() })

/** The week of a date, or the current one. */
export const getWeek = (date?: DateInput) => toWeek(toClock(date))

export const getMonday = ({ week, year }: Week) =>
  dayjs
    .utc(`${year}-01-04`)
    .startOf('isoWeek')
    .add(week - 1, 'week')

export const addWeeks = (week: Week, count: number) => toWeek(getMonday(week).add(count, 'week'))

export const isSameWeek = (one: Week, other: Week) => one.week === other.week && one.year === other.year

/** The current week and those after it. */
export const getWeeksAhead = (count: number) =>
  Array.from({ length: count + 1 }, (_, index) => addWeeks(getWeek(), index))

/** The id of the element in the list where the slots of a day begin. */
export function getDayId(date?: DateInput) {
  const day = toClock(date)
  const count = day.startOf('day').diff(day.startOf('year'), 'day') + 1
  return `${day.format('dddd')}_${`${count}`.padStart(3, '0')}`
}
