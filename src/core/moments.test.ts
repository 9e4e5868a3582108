/*
 * Checks how `toMoment` words dates in five languages, and that a value computed from the present
 * day changes at midnight. The imported locales register themselves with dayjs; without them
 * `locale('de')` would keep the language that was set before, and its rewording would not run.
 */
import 'dayjs/locale/de'
import 'dayjs/locale/es'
import 'dayjs/locale/it'
import 'dayjs/locale/pt'
import 'dayjs/locale/zh-cn'
import { expect, it, vi } from 'vitest'
import { computed } from 'vue'
import { followDays, toMoment } from './moments'

it.each([
  ['it', 'dddd D MMMM YYYY', 'venerdì 25 dicembre 2026'],
  ['de', 'dddd DD MMM', 'Freitag, 25. Dez.'],
  ['de', 'dddd LL', 'Freitag, 25. Dezember 2026'],
  ['de', 'MMMM YYYY', 'Dezember 2026'],
  ['de', 'DD', '25.'],
  ['de', 'D', '25'],
  ['de', 'YYYY-MM-DD', '2026-12-25'],
  ['es', 'dddd DD MMMM', 'viernes, 25 de diciembre'],
  ['es', 'ddd DD MMM', 'vie. 25 de dic'],
  ['pt', 'dddd LL', 'sexta-feira, 25 de dezembro de 2026'],
  ['pt', 'MMMM YYYY', 'dezembro de 2026'],
  ['zh-cn', 'dddd D MMMM YYYY', '2026年12月25日 星期五'],
  ['zh-cn', 'DD MMM', '12月25日'],
  ['zh-cn', 'ddd DD', '25日 周五'],
  ['zh-cn', 'MMMM YYYY', '2026年12月'],
  ['zh-cn', 'LL', '2026年12月25日'],
  ['zh-cn', 'DD/MM/YY', '25/12/26'],
])('dates in %s as %s read "%s"', (language, pattern, text) => {
  expect(toMoment('2026-12-25 10:00:00').locale(language).format(pattern)).toBe(text)
})

it('moves on at midnight what is computed from the present day', () => {
  // The clock has to be faked before `followDays` starts its interval, or advancing it would not
  // run `look`. From 23:58, three minutes lead to 00:01.
  vi.useFakeTimers({ now: new Date(2026, 11, 25, 23, 58) })
  followDays()
  const isToday = computed(() => toMoment('2026-12-25 23:00:00').isSame(toMoment(), 'day'))
  // This first read caches `true`, so a later `false` proves that the day's change reached the
  // computed value.
  const before = isToday.value
  vi.advanceTimersByTime(3 * 60_000)
  expect([before, isToday.value]).toEqual([true, false])
  vi.useRealTimers()
})
