/*
 * Checks the lines, averages and descriptions of a level's chart against figures worked out by
 * hand. `day` builds one day's record and `valuesOf` reduces a chart to its numbers. Most tests
 * run without translations, so keys stand where texts would be; one loads the French texts, which
 * then stay for those after it.
 */
import { expect, it } from 'vitest'
import { Translate } from '@/core/translations/translate'
import french from '@/translations/fr/client.json'
import { getAverage, getLevelAverages, getLevelSeries, invertColor } from './levelSeries'
import type { LevelDay } from './records'

/**
 * Gives all three windows the same number of connections, so a case can switch the window without
 * changing its rates.
 */
const day = (withAccount: number | string, without: number | string, connections: number, more = {}): LevelDay => ({
  createdAt: '2026-03-09 23:59:00',
  uniqueConnections: connections,
  lastPastWeekConnections: connections,
  lastPastMonthConnections: connections,
  employeeWithUserCount: withAccount,
  employeeWithoutUserCount: without,
  ...more,
})
const valuesOf = (days: LevelDay[], window: 'daily' | 'weekly' = 'daily') =>
  getLevelSeries(days, window).series.map(({ values }) => values)

it('works out rates from rounded rates, and leaves a gap where there is nobody', () => {
  // The first day has 60 of 200 people connected, which is 30 %. With 75 % holding an account,
  // retention is 30 / 75, or 40 %. The second shows the rounding: 14.29 / 42.86 gives 33.34, while
  // 1 / 3 would give 33.33. On the last day nobody has an account, so usage is 0 but retention has
  // nothing to divide by.
  expect(valuesOf([day(150, 50, 60), day('3', '4', 1), day(0, 0, 0), day(0, 5, 0)])).toEqual([
    [30, 14.29, null, 0],
    [40, 33.34, null, null],
  ])
})

it('averages the days that have a value', () => {
  expect(getAverage([30, 40, null, 41.5])).toBe('37.17')
  // The mean is 1.005, which would be cut to 1.00 without the small addition before rounding.
  expect(getAverage([1, 1.01])).toBe('1.01')
  expect(getLevelAverages([], 'weekly', { hidesSaturdays: true })).toEqual(
    ['UI_USAGE_RATE_LABEL', 'UI_RETENTION_RATE_LABEL', 'UI_BDR_7_D', 'UI_BDR_30_D'].map((label) => ({
      label,
      value: '–',
    })),
  )
})

it('shows the reach of the followed tags in their order, each on its day', () => {
  const views = (...ids: number[]) =>
    JSON.stringify(ids.map((id) => ({ id, name: `Tag ${id}`, color: '1a2b3c', week: { reach: id, strictReach: 1 } })))
  const days = [
    day(1, 0, 1, { sharedTagsPastWeekViews: views(2, 9) }),
    day(1, 0, 1, { sharedTagsPastWeekViews: '{broken' }),
    // Some servers send a record with numbers as keys.
    day(1, 0, 1, { sharedTagsPastWeekViews: JSON.stringify({ ...JSON.parse(views(2, 3)) }) }),
  ]
  // Tag 7 occurs on no day and gets no line, and tag 9 is left out because it isn't asked for.
  // Hiding both ratios leaves usage and retention as the first two lines, which `slice(2)` skips.
  const options = { tagIds: '3,2,7', hasStrictReach: true, hidesBusinessDays: true, hidesSaturdays: true }
  expect(getLevelSeries(days, 'weekly', options).series.slice(2)).toMatchObject([
    { label: 'Tag 3', values: [null, null, 3], color: '#1a2b3c' },
    { label: 'Tag 3 UI_EXPLICIT', values: [null, null, 1], color: '#e5d4c3' },
    { label: 'Tag 2', values: [2, null, 2], color: '#1a2b3c' },
    { label: 'Tag 2 UI_EXPLICIT', values: [1, null, 1], color: '#e5d4c3' },
  ])
  expect(getLevelSeries(days, 'daily', options).series).toHaveLength(2)
})

it('explains each line in words of its own', () => {
  const { series } = getLevelSeries([day(3, 1, 2)], 'weekly')
  expect(new Set(series.map(({ hint }) => hint)).size).toBe(4)
})

it('says whom the rates are about, and keeps the name of a line from one window to the next', () => {
  Translate.texts = french
  const days = [day(3, 1, 2), day(0, 0, 0)]
  // Seven days ending on 9 March begin on the 3rd. The second day has no staff, hence no note.
  expect(getLevelSeries(days, 'weekly').days?.map(({ title, note }) => [title, note])).toEqual([
    ['03/03/2026 – 09/03/2026', 'Personnes connectées\u00a0: 2 sur 4'],
    ['03/03/2026 – 09/03/2026', undefined],
  ])
  const [weekly, monthly] = (['weekly', 'monthly'] as const).map((window) => getLevelSeries(days, window).series)
  // The names of the ratio lines drop the part of the field that tells week from month.
  expect(weekly.map(({ name }) => name)).toEqual(monthly.map(({ name }) => name))
})

it('inverts colours', () => {
  expect(['#fff', '#30CCD6'].map(invertColor)).toEqual(['#000000', '#cf3329'])
  expect(() => invertColor('red')).toThrow('Invalid HEX color.')
})
