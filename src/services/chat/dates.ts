import { toMoment } from '@/core/moments'

/** Each row compares many dates, so each date is parsed only once. */
const dates = new Map<string, { time: number; day: string }>()

function read(text: string) {
  const known = dates.get(text)
  if (known) return known
  if (dates.size > 20_000) dates.clear()
  const moment = toMoment(text)
  const date = { time: moment.valueOf(), day: moment.format('DD/MM/YYYY') }
  dates.set(text, date)
  return date
}

/** 0 without a date. */
export const toTime = (date?: string | null) => (date ? read(date).time : 0)
export const toDay = (date: string) => read(date).day
