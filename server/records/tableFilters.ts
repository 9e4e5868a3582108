import { base64UrlDecode } from '../../src/core/encoders'
import { dateText } from '../dates'
import { refuse } from '../answers'

export interface TableFilter {
  key: string
  value: string
  /** "from,to" if the value is "custom". */
  period?: string
}

/** The filters of a table: "status=3;created_at=custom=2026-03-01 00:00:00,2026-03-31 23:59:59". */
export const readTableFilters = (text: string): TableFilter[] =>
  text
    .split(';')
    .filter(Boolean)
    .map((item) => {
      const [key, value = '', ...more] = item.split('=')
      return value === 'custom' ? { key, value, period: more[0] } : { key, value: [value, ...more].join('=') }
    })

/** Requests send the filters encoded, but the address of the export contains them as plain text. */
export function decodeTableFilters(text = '') {
  try {
    return readTableFilters(decodeURIComponent(base64UrlDecode(text)))
  } catch {
    return refuse(400)
  }
}

/** The start of a period such as "7d", "3m" or "1y" that ends today. Unknown codes mean no limit. */
export function getPeriodStart(code: string, now: number) {
  const [, count, unit] = /^(\d+)([dmy])$/.exec(code) ?? []
  if (!unit) return ''
  const date = new Date(now)
  if (unit === 'd') date.setDate(date.getDate() - Number(count))
  else date.setMonth(date.getMonth() - Number(count) * (unit === 'y' ? 12 : 1))
  return dateText(date)
}

/** Whether a date lies in the period that a filter names. */
export function isInPeriod({ value, period }: TableFilter, now: number) {
  const dayOf = (offset: number) => dateText(new Date(now + offset * 86_400_000)).slice(0, 10)
  if (value === 'custom') {
    const [from = '', to = ''] = (period ?? '').split(',')
    return (date: string) => date >= from && (!to || date <= to)
  }
  if (value === 'today' || value === 'yesterday') {
    const wanted = dayOf(value === 'today' ? 0 : -1)
    return (date: string) => date.startsWith(wanted)
  }
  const start = getPeriodStart(value, now)
  return (date: string) => date >= start
}
