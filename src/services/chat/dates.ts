import { toMoment } from '@/core/moments'

/** Each row compares many dates, so each date is read only once. */
function remember<Value>(read: (date: string) => Value) {
  const known = new Map<string, Value>()
  return (date: string) => {
    let value = known.get(date)
    if (value !== undefined) return value
    if (known.size > 20_000) known.clear()
    known.set(date, (value = read(date)))
    return value
  }
}

const readTime = remember((date) => toMoment(date).valueOf())

/** 0 without a date. */
export const toTime = (date?: string | null) => (date ? readTime(date) : 0)
export const toDay = remember((date) => toMoment(date).format('DD/MM/YYYY'))
