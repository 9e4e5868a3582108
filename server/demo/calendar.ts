import { dateText, day, minute } from '../dates'

const today = 5 * 60
const [opens, closes] = [7 * 60, 19 * 60]
export const workingDay = closes - opens

/**
 * Dates for the demo, counted from now. Their order is the same at every time of the day: those of today lie in the
 * last five hours, and older ones between 7:00 and 19:00.
 */
export function calendarFrom(now: number) {
  // Computed as if local time were UTC, in which every day has 24 hours.
  const timeOf = (date: string) => Date.parse(`${date.replace(' ', 'T')}Z`)
  const textOf = (time: number) => new Date(time).toISOString().slice(0, 19).replace('T', ' ')
  const later = (date: string, minutes: number) => textOf(timeOf(date) + minutes * minute)
  const present = dateText(new Date(now))

  const minutesAgo = (minutes: number) => later(present, -minutes)
  const at = (days: number, time: string) =>
    textOf(timeOf(`${present.slice(0, 10)} ${time.padStart(5, '0')}:00`) + days * day)
  const workday = (days: number, time: string): string => {
    const date = at(days, time)
    return new Date(timeOf(date)).getUTCDay() % 6 ? date : workday(days + 1, time)
  }

  return {
    /** `minutesAgo(90)`, for dates of today: at most five hours. */
    minutesAgo,
    /** `at(-3, '14:20')` is three days ago at 14:20. */
    at,
    /** Like `at`, but on the next Monday if that day is on a weekend. */
    workday,
    later,
    /** The date that many minutes ago, counting only the hours between 7:00 and 19:00. */
    worked(minutes: number) {
      if (minutes < today) return minutesAgo(minutes)
      const earlier = minutes - today
      return later(at(-1 - Math.floor(earlier / workingDay), '00:00'), closes - (earlier % workingDay))
    },
  }
}
