import { toMoment, type DateInput } from '@/core/moments'

/** What a form says of an end that comes before its start; nothing while one of them is missing. One day can be both. */
export function findWrongEnd(start: DateInput, end: DateInput, unit?: 'day') {
  if (!start || !end) return false
  const [from, to] = [toMoment(start), toMoment(end)]
  return (unit ? to.isBefore(from, unit) : !to.isAfter(from)) && 'UI_END_AFTER_START'
}
