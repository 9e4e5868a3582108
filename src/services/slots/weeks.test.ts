/*
 * Checks the week arithmetic around New Year, where the ISO year and the calendar year differ,
 * with the clock faked so that the current week is known.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { addWeeks, getMonday, getWeek, getWeeksAhead, type Week } from './weeks'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

/**
 * Without a zone the string is local time; noon keeps the calendar day when it is read in UTC at
 * offsets below twelve hours.
 */
const on = (date: string) => vi.setSystemTime(new Date(`${date}T12:00:00`))
const write = ({ week, year }: Week) => `${year}/${week}`

test.each([
  // A day, its week, the week before and the week after.
  ['2026-12-25', '2026/52', '2026/51', '2026/53'],
  ['2026-12-31', '2026/53', '2026/52', '2027/1'],
  ['2027-01-02', '2026/53', '2026/52', '2027/1'],
  ['2027-01-04', '2027/1', '2026/53', '2027/2'],
  ['2024-12-30', '2025/1', '2024/52', '2025/2'],
])('weeks follow each other across the turn of the year: %s', (today, current, before, after) => {
  on(today)
  expect([getWeek(), addWeeks(getWeek(), -1), addWeeks(getWeek(), 1)].map(write)).toEqual([current, before, after])
})

test('a week begins on its own Monday, whatever day and year today is', () => {
  for (const today of ['2025-07-15', '2026-12-25', '2027-01-01']) {
    on(today)
    // 4 January 2026 is a Sunday, so week 1 begins six days earlier, in 2025.
    expect(getMonday({ week: 1, year: 2026 }).format('YYYY-MM-DD')).toBe('2025-12-29')
    expect(getMonday({ week: 53, year: 2026 }).format('YYYY-MM-DD')).toBe('2026-12-28')
  }
})

test('the weeks that can be booked go on into the next year', () => {
  on('2026-12-25')
  expect(getWeeksAhead(3).map(write)).toEqual(['2026/52', '2026/53', '2027/1', '2027/2'])
})
