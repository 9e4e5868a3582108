const two = (number: number) => String(number).padStart(2, '0')

/** "YYYY-MM-DD", the format of all days in the records. */
const dayText = (date: Date) => `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`

/** "YYYY-MM-DD HH:mm:ss", the format of all dates in the records. */
export const dateText = (date: Date) =>
  `${dayText(date)} ${two(date.getHours())}:${two(date.getMinutes())}:${two(date.getSeconds())}`

/** The day of a date as French texts write it: "31/12/2026". */
export const toFrenchDay = (date = '') => date.slice(0, 10).split('-').reverse().join('/')

/** Returns a test for dates between two times, which are given in seconds since 1970. The end may be missing. */
export function readPeriod({ start, end }: { start?: string; end?: string }) {
  const [from, to] = [start, end].map((time) => dateText(new Date((Number(time) || 0) * 1000)))
  return (date: string) => date >= from && (!Number(end) || date <= to)
}

export const minute = 60_000
export const hour = 60 * minute
export const day = 24 * hour

// Weeks begin on Monday and belong to the year of their Thursday.
const dayTime = (date: string) => Date.parse(`${date.slice(0, 10)}T00:00Z`)
export const toDayText = (time: number) => new Date(time).toISOString().slice(0, 10)

/** `mondayOf('2027-01-01 10:00:00')` is "2026-12-28". `weeks` adds weeks to it. */
export const mondayOf = (date: string, weeks = 0) => {
  const time = dayTime(date)
  return toDayText(time + (7 * weeks - ((new Date(time).getUTCDay() + 6) % 7)) * day)
}

export function weekOf(date: string) {
  const thursday = dayTime(mondayOf(date)) + 3 * day
  const year = new Date(thursday).getUTCFullYear()
  return { year, week: 1 + Math.floor((thursday - Date.UTC(year, 0, 1)) / (7 * day)) }
}

/** The Monday of an ISO week. 4 January is always in the first week. */
export const mondayOfWeek = (year: number, week: number) => mondayOf(`${year}-01-04`, week - 1)
