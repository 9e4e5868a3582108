import { Config } from '@/core/config/config'
import { toMoment, type DateInput } from '@/core/moments'
import { hasText, t } from '@/core/translations/translate'

export { toMoment, type DateInput }
export type DateFormat = 'full' | 'light' | 'since' | 'simple' | 'simple_hours' | 'human'

const fixedFormats: Partial<Record<DateFormat, () => string>> = {
  simple: () => t('POST_DATE_LIGHT_FORMAT'),
  simple_hours: () => t('POST_DATE_LIGHT_HOURS_FORMAT'),
  human: () => 'LLL',
}

/** A date as people say it: "à l'instant", "5 min", "Hier à 14:05", then the day itself. */
export function dateFormat(date: DateInput, format: DateFormat = 'full'): string {
  if (!date) return ''
  const moment = toMoment(date)
  if (!moment.isValid()) return ''
  const pattern = fixedFormats[format]
  if (pattern) return format === 'simple_hours' ? withCity(moment.format(pattern()), moment) : moment.format(pattern())

  const ending = format === 'since' ? '_SINCE' : ''
  const now = toMoment()
  const elapsed = now.diff(moment, 'second')
  if (elapsed < 60) return t('POST_DATE_NOW')
  if (elapsed < 3600) return t(`POST_DATE_FEW_MINUTES${ending}`, { minutes: Math.floor(elapsed / 60) })
  const today = now.diff(now.startOf('day'), 'second')
  if (elapsed <= today) return t(`POST_DATE_FEW_HOURS${ending}`, { hours: Math.floor(elapsed / 3600) })
  if (elapsed - today <= 86_400) return t('POST_DATE_YESTERDAY', { time: moment.format('HH:mm') })
  return moment.format(format === 'light' ? t('POST_DATE_LIGHT_FORMAT') : 'L')
}

/**
 * Hours are the platform's. For whoever reads or chooses them where the clocks differ, its city follows: "14:00 (Paris)".
 * The browser knows no cities: one whose name other languages change has a text.
 */
export function withCity(text: string, date?: DateInput) {
  void toMoment() // what has been drawn changes after a flight
  const moment = toMoment(date)
  if (!(moment.utcOffset() + moment.toDate().getTimezoneOffset())) return text // nor where the date can't be read
  const city = Config.timezone!.split('/').at(-1)!.replaceAll('_', ' ')
  const key = `UI_CITY_${city.toUpperCase()}`
  return `${text} (${hasText(key) ? t(key) : city})`
}
