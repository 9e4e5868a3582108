/*
 * Checks that two dates lead back to the named range they roughly span.
 */
import { expect, test } from 'vitest'
import { getRange, toPeriod } from './period'

// Ten days still pass for a week and 40 for a month, but 21 for neither. Without an end there is
// no range.
test.each([
  ['2026-03-01', '2026-03-11', 'week'],
  ['2026-03-01', '2026-03-22', null],
  ['2026-03-01', '2026-04-10', 'month'],
  ['2026-03-01', '2027-05-01', 'year'],
  ['2026-03-01', null, null],
])('from %s to %s it is a %s', (start, end, range) => expect(getRange(start, end)).toBe(range))

test('a chosen range is found again', () => {
  for (const range of ['week', 'month', 'year'] as const) {
    const { start, end } = toPeriod(range)
    expect(getRange(start, end)).toBe(range)
  }
})
