import { toClock, toMoment } from '@/core/moments'

export type DateRange = 'week' | 'month' | 'year'
const ranges: DateRange[] = ['week', 'month', 'year']

/** The range between two days: the longest one that fits exactly once. */
export function getRange(start?: string | null, end?: string | null): DateRange | null {
  if (!start || !end) return null
  return ranges.findLast((range) => toClock(end).diff(toClock(start), range) === 1) ?? null
}

/** The first and last day of a range that ends today. */
export function toPeriod(range: DateRange) {
  const today = toClock(toMoment())
  return { start: today.subtract(1, range).format('YYYY-MM-DD'), end: today.format('YYYY-MM-DD') }
}
