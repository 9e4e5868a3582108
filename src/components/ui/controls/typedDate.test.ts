/*
 * Reads typed dates under a fixed clock and a chosen dayjs language, as both decide the result:
 * the language gives the order of day and month, the clock the missing or shortened year. The
 * first table covers spellings and refusals, the second the choice of a year near its turn, with
 * and without bounds.
 */
import dayjs from 'dayjs'
import 'dayjs/locale/de'
import 'dayjs/locale/fr'
import 'dayjs/locale/zh-cn'
import { afterEach, expect, it, vi } from 'vitest'
import type { Precision } from './calendar'
import { readTyped } from './typedDate'

// Language and clock are global and would leak into the next case.
afterEach(() => {
  dayjs.locale('en')
  vi.useRealTimers()
})

// In mid-2026, short years up to 46 belong to this century, so 80 becomes 1980. A time typed for a
// day field is refused because of its colon.
it.each<[string, string, string | null, Precision?]>([
  ['fr', '25/12/2026', '2026-12-25 00:00'],
  ['fr', ' 5.2.27 ', '2027-02-05 00:00'],
  ['fr', '25122026', '2026-12-25 00:00'],
  ['fr', '251226', '2026-12-25 00:00'],
  ['fr', '1/2/80', '1980-02-01 00:00'],
  ['fr', '2026-12-25', '2026-12-25 00:00'],
  ['fr', '1/3', '2026-03-01 00:00'],
  ['fr', '25/12/2026 9h30', '2026-12-25 09:30', 'minute'],
  ['fr', '25/12/26 à 09:30', '2026-12-25 09:30', 'minute'],
  ['fr', '25/12, 9h30', '2026-12-25 09:30', 'minute'],
  ['fr', '25/12/2026 18h', '2026-12-25 18:00', 'hour'],
  ['fr', '12/2026', '2026-12-01 00:00', 'month'],
  ['de', '25.12.2026 09:30', '2026-12-25 09:30', 'minute'],
  ['zh-cn', '2026/12/25', '2026-12-25 00:00'],
  ['zh-cn', '12/25', '2026-12-25 00:00'],
  ['en', '12/25/2026', '2026-12-25 00:00'],
  ['fr', '12/25/2026', null],
  ['fr', '31/02/2026', null],
  ['fr', '25/12/2026 25:00', null, 'minute'],
  ['fr', '25/12/2026 09:30', null],
  ['fr', 'demain', null],
  ['fr', '25', null],
  ['fr', '', null],
])('reads in %s the text "%s" as %s', (language, typed, expected, precision = 'day') => {
  vi.useFakeTimers({ now: new Date('2026-06-15T12:00:00') })
  dayjs.locale(language)
  expect(readTyped(typed, precision)?.date.format('YYYY-MM-DD HH:mm') ?? null).toBe(expected)
})

// With the minimum on 29 December, 1/3 moves on to 2027, 62 days ahead. For 1/9 that would be 246
// days, over the limit of 183, so the date of 2026 is returned although it is out of bounds. A
// typed year is likewise kept beyond the maximum.
it.each<[typed: string, expected: string, bounds?: { min?: string; max?: string }]>([
  ['5/1', '2027-01-05'],
  ['20/12', '2026-12-20'],
  ['1/3', '2026-03-01'],
  ['1/3', '2027-03-01', { min: '2026-12-29' }],
  ['5/1', '2026-01-05', { max: '2026-12-29' }],
  ['28/12', '2026-12-28', { min: '2026-12-29' }],
  ['1/9', '2026-09-01', { min: '2026-12-29' }],
  ['5/1/27', '2027-01-05', { max: '2026-12-31' }],
])('takes at the end of 2026 "%s" as %s between %j', (typed, expected, { min, max } = {}) => {
  vi.useFakeTimers({ now: new Date('2026-12-29T12:00:00') })
  dayjs.locale('fr')
  const bounds = { min: min ? dayjs.utc(min) : null, max: max ? dayjs.utc(max) : null }
  expect(readTyped(typed, 'day', bounds)?.date.format('YYYY-MM-DD')).toBe(expected)
})
