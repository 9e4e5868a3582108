const two = (number: number) => String(number).padStart(2, '0')

/** "YYYY-MM-DD", the form of every day in the records. */
export const dayText = (date: Date) => `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())}`

/** "YYYY-MM-DD HH:mm:ss", the form of every date in the records. */
export const dateText = (date: Date) =>
  `${dayText(date)} ${two(date.getHours())}:${two(date.getMinutes())}:${two(date.getSeconds())}`

/** Whether a date of the records lies between two times in seconds since 1970; without an end it goes on. */
export function readPeriod({ start, end }: { start?: string; end?: string }) {
  const [from, to] = [start, end].map((time) => dateText(new Date((Number(time) || 0) * 1000)))
  return (date: string) => date >= from && (!Number(end) || date <= to)
}

export const minute = 60_000
export const hour = 60 * minute
export const day = 24 * hour
