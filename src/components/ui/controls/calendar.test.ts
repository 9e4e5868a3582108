/*
 * Checks the calendar's reckoning without drawing it: its rows, the moves by keys, the bounds, and
 * the time that a picked day gets. Dates are compared as text on the clock, to the minute. The
 * language, the platform's time zone and the faked time are shared state, so they are set back
 * after use.
 */
import dayjs from 'dayjs'
import 'dayjs/locale/fr'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { Config } from '@/core/config/config'
import { fromClock, toClock } from '@/core/moments'
import { clamp, getRows, isWithin, moveBy, pickDay, type CalendarView, type Precision } from './calendar'

const read = (date: dayjs.Dayjs | null) => date?.format('YYYY-MM-DD HH:mm') ?? null
afterEach(() => void dayjs.locale('en'))

describe('calendar', () => {
  it('begins its weeks as the language does', () => {
    // 1 February 2026 is a Sunday, so the English rows begin with it, and the French ones with the
    // Monday before, 26 January.
    const firstDay = () => read(getRows('days', dayjs('2026-02-10'))[0][0])
    expect(firstDay()).toBe('2026-02-01 00:00')
    dayjs.locale('fr')
    expect(firstDay()).toBe('2026-01-26 00:00')
  })

  // All start from Tuesday, 3 March 2026. A row holds seven days or three months, so ArrowUp goes
  // back to 24 February and ArrowDown on to June; PageUp among years goes back ten.
  it.each<[string, CalendarView, string]>([
    ['ArrowUp', 'days', '2026-02-24'],
    ['Home', 'days', '2026-03-02'],
    ['End', 'days', '2026-03-08'],
    ['PageDown', 'days', '2026-04-03'],
    ['ArrowDown', 'months', '2026-06-03'],
    ['End', 'years', '2027-03-03'],
    ['PageUp', 'years', '2016-03-03'],
  ])('leads with %s among %s to %s', (key, view, target) => {
    dayjs.locale('fr')
    expect(moveBy(key, dayjs('2026-03-03'), view)?.format('YYYY-MM-DD')).toBe(target)
  })

  it('offers what touches the bounds', () => {
    const bounds = { min: dayjs('2026-03-10T14:35'), max: dayjs('2026-05-01') }
    // Midnight lies before 14:35, but the comparison is by day, so the day of the lower bound can
    // still be chosen. In the same way 31 May passes by month, as the upper bound lies in May, and
    // fails by day.
    expect(isWithin(dayjs('2026-03-10'), bounds, 'day')).toBe(true)
    expect(isWithin(dayjs('2026-03-09'), bounds, 'day')).toBe(false)
    expect(isWithin(dayjs('2026-05-31'), bounds, 'month')).toBe(true)
    expect(isWithin(dayjs('2026-05-31'), bounds, 'day')).toBe(false)
  })

  it('keeps the hour when the day changes, and never leaves the bounds', () => {
    const min = dayjs('2026-03-10T14:35')
    const late = dayjs('2026-03-12T18:20')
    expect(read(pickDay(dayjs('2026-03-11'), late, { min }, 'minute'))).toBe('2026-03-11 18:20')
    expect(read(pickDay(dayjs('2026-03-11'), late, { min }, 'day'))).toBe('2026-03-11 00:00')
    // 08:20 is too early for a bound of 14:35. In whole hours that bound becomes 15:00, as 14:00
    // would lie before it; an upper bound of 09:40 becomes 09:00 below.
    expect(read(pickDay(dayjs('2026-03-10'), late.hour(8), { min }, 'hour'))).toBe('2026-03-10 15:00')
    expect(read(clamp(late, { max: dayjs('2026-03-12T09:40') }, 'hour'))).toBe('2026-03-12 09:00')
  })

  // At 09:05 today's 08:00 is over, so a start moves to the next half hour, 09:30, or the next
  // whole hour, 10:00. An end that comes 'soon' is 30 minutes after the start, but from 23:45 that
  // would reach the next day, so it stays at 23:45.
  it.each<
    [what: string, day: string, expected: string, ends?: 'evening' | 'soon', precision?: Precision, min?: string]
  >([
    ['a start is the morning', '03-12', '03-12 08:00'],
    ['of today, what is still to come', '03-10', '03-10 09:30'],
    ['in whole hours', '03-10', '03-10 10:00', undefined, 'hour'],
    ['an end is the evening', '03-12', '03-12 23:59', 'evening'],
    ['also of today, and of the day on which it begins', '03-10', '03-10 23:00', 'evening', 'hour', '03-10 14:00'],
    ['an appointment ends after its start', '03-12', '03-12 14:30', 'soon', 'minute', '03-12 14:00'],
    ['or on the evening of a later day', '03-13', '03-13 23:59', 'soon', 'minute', '03-12 14:00'],
    ['late at night, not on the next day', '03-12', '03-12 23:45', 'soon', 'minute', '03-12 23:45'],
  ])('names a time where nobody has: %s', (_, day, expected, ends, precision = 'minute', min) => {
    // Without a zone this is local time, as are the dates that dayjs reads below, so the test
    // holds in other time zones too.
    vi.useFakeTimers({ now: new Date('2026-03-10T09:05:00') })
    const bounds = { min: min ? dayjs(`2026-${min}`) : null }
    expect(read(pickDay(dayjs(`2026-${day}`), null, bounds, precision, ends))).toBe(`2026-${expected}`)
    vi.useRealTimers()
  })

  it("counts on the platform's clock, also on the night that turns it forward", () => {
    Config.timezone = 'America/New_York'
    // New York loses an hour on 8 March 2026. A day later the clock reads 23:30 again, though only
    // 23 hours have passed: 03:30 UTC instead of 04:30. That day's midnight still has the old
    // offset, hence 05:00 UTC.
    const next = toClock('2026-03-07T23:30:00-05:00').add(1, 'day')
    expect([read(next), fromClock(next).toISOString()]).toEqual(['2026-03-08 23:30', '2026-03-09T03:30:00.000Z'])
    expect(fromClock(next.startOf('day')).toISOString()).toBe('2026-03-08T05:00:00.000Z')
    Config.timezone = undefined
  })
})
