/*
 * Checks the wording of dates against the real French texts, with the clock stopped at a chosen
 * moment. The table walks along the limits between the wordings, first on the machine's own clock,
 * then on that of a platform in another time zone.
 */
import 'dayjs/locale/fr'
import dayjs from 'dayjs'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { Config } from '@/core/config/config'
import { Translate } from '@/core/translations/translate'
import texts from '@/translations/fr/catalogue.json'
import { dateFormat, type DateFormat } from './dates'

// The texts and the locale of dayjs are set apart: the first gives the sentences, the second the
// patterns such as 'L' and 'LLL'.
beforeEach(() => {
  Translate.texts = texts
  dayjs.locale('fr')
  vi.useFakeTimers()
})
afterEach(() => {
  vi.useRealTimers()
  Config.timezone = undefined
})

// The rows come in pairs around a limit: 59 s is still "now", 60 s is 1 min. At 00:10, 23:30 reads
// "40 min" although it was yesterday, as minutes are tried before the day. A date to come has a
// negative distance and reads as "now".
it.each<[now: string, date: string, text: string, format?: DateFormat]>([
  ['08:00:00', '2024-03-12 07:59:01', "à l'instant"],
  ['08:00:00', '2024-03-12 07:59:00', '1 min'],
  ['08:00:00', '2024-03-12 07:00:01', '59 min', 'light'],
  ['08:00:00', '2024-03-12 07:00:01', 'il y a 59 min', 'since'],
  ['08:00:00', '2024-03-12 07:00:00', '1 h'],
  ['08:00:00', '2024-03-12 00:00:00', 'il y a 8 h', 'since'],
  ['00:10:00', '2024-03-11 23:30:00', '40 min'],
  ['08:00:00', '2024-03-11 22:00:00', 'Hier à 22:00'],
  ['08:00:00', '2024-03-11 00:00:00', 'Hier à 00:00', 'since'],
  ['08:00:00', '2024-03-10 23:59:59', '10/03/2024'],
  ['08:00:00', '2024-03-10 23:59:59', '10/03/24', 'light'],
  ['08:00:00', '2024-03-13 08:00:00', "à l'instant"],
  ['08:00:00', '2024-03-12 07:00:00', '12/03/24', 'simple'],
  ['08:00:00', '2024-03-12 07:00:00', '12/03/24 à 07:00', 'simple_hours'],
  ['08:00:00', '2024-03-12 07:00:00', '12 mars 2024 07:00', 'human'],
  ['08:00:00', '', ''],
  ['08:00:00', 'demain', ''],
])('at %s, %s reads "%s"', (now, date, text, format) => {
  // Without a zone the time is local, like the dates in the table, so the rows hold wherever the
  // tests run.
  vi.setSystemTime(new Date(`2024-03-12T${now}`))
  expect(dateFormat(date, format)).toBe(text)
})

describe("on the platform's clock", () => {
  beforeEach(() => {
    Config.timezone = 'Pacific/Auckland'
    vi.setSystemTime(new Date('2024-03-12T11:10:00Z')) // 00:10 on the 13th over there
  })

  // A string without a zone is read on the platform's clock, one with Z or a `Date` as a moment.
  // 09:00Z is 22:00 on the 12th in Auckland, 7800 s ago; 600 s of those are today's, and the other
  // 7200 s fall within the day before.
  it.each([
    ['2024-03-13 00:05:00', '5 min'],
    ['2024-03-12T11:05:00Z', '5 min'],
    ['2024-03-12 22:00:00', 'Hier à 22:00'],
    [new Date('2024-03-12T09:00:00Z'), 'Hier à 22:00'],
  ])('%s reads "%s"', (date, text) => expect(dateFormat(date)).toBe(text))
})
