import { dateText, day, minute } from '../dates'

const today = 5 * 60
const [opens, closes] = [7 * 60, 19 * 60]
export const workingDay = closes - opens

/**
 * The dates of the demo, seen from now. They keep their order whatever the day and the hour: what is from today lies in
 * the last five hours, everything before that between 7:00 and 19:00.
 */
export function calendarFrom(now: number) {
  // Reckoned as if the clock on the wall showed UTC, where every day has 24 hours.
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
    /** `minutesAgo(90)`, for what is from today: at most five hours. */
    minutesAgo,
    /** `at(-3, '14:20')` is three days ago at 14:20. */
    at,
    /** The same, or the next Monday when that is a weekend. */
    workday,
    later,
    /** The date that lies so many minutes back, nights left out. */
    worked(minutes: number) {
      if (minutes < today) return minutesAgo(minutes)
      const earlier = minutes - today
      return later(at(-1 - Math.floor(earlier / workingDay), '00:00'), closes - (earlier % workingDay))
    },
  }
}
