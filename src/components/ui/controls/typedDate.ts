import dayjs, { type Dayjs } from 'dayjs'
import { toClock } from '@/core/moments'
import { hasTime, type Precision } from './calendar'

/** In which order the reader's language writes year, month and day: 2033-11-22 is "22/11/2033" in French. */
function getOrder() {
  const written = dayjs('2033-11-22').format('L').match(/\d+/g)!
  return ['2033', '11', '22'].map((part) => written.indexOf(part))
}

/** Digits without signs between them, as in "25122026": the year has four, or two. */
function split(digits: string, yearAt: number) {
  const widths = [2, 2, 2]
  widths[yearAt] = digits.length - 4
  let start = 0
  return widths.map((width) => digits.slice(start, (start += width)))
}

/** Two digits mean a year of this century, or of the last one where this one would be too late: "80" of a birth date. */
function completeYear(year: string, latest: number) {
  if (year.length !== 2) return Number(year)
  const inThisCentury = 2000 + Number(year)
  return inThisCentury > latest ? inThisCentury - 100 : inThisCentury
}

/**
 * The date that somebody has typed, in the order of their language or with the year first; the nearest one without a year.
 * Null when there is no such date. Only a time that was typed stands in it: `isTimed` tells.
 */
export function readTyped(
  typed: string,
  precision: Precision,
  latest = toClock().year() + 50,
): { date: Dayjs; isTimed: boolean } | null {
  const time = hasTime(precision) ? /(?:^|\s)(\d{1,2})\s*[:hH]\s*(\d{2})?$/.exec(typed.trimEnd()) : null
  const text = time ? typed.slice(0, time.index) : typed
  if (/[^\d\s./年月日-]/.test(text)) return null
  const [yearAt, monthAt, dayAt] = getOrder()
  let parts: string[] = text.match(/\d+/g) ?? []
  if (parts.length === 1 && /^(\d{6}|\d{8})$/.test(parts[0])) parts = split(parts[0], yearAt)

  const isYearFirst = parts[0]?.length === 4
  let [year = '', month, day] = isYearFirst ? parts : [parts[yearAt], parts[monthAt], parts[dayAt]]
  if (precision === 'month' && parts.length === 2) [year, month, day] = isYearFirst ? parts : [parts[1], parts[0]]
  else if (parts.length === 2 && !isYearFirst) {
    const [first, second] = parts
    ;[month, day] = monthAt < dayAt ? [first, second] : [second, first]
    const now = toClock()
    year = String(now.year() + Math.round((now.month() + 1 - Number(month)) / 12))
  } else if (parts.length !== 3) return null

  const [hour, minute] = [Number(time?.[1] ?? 0), Number(time?.[2] ?? 0)]
  const wanted = [completeYear(year, latest), Number(month), Number(day ?? 1)]
  const date = dayjs.utc(Date.UTC(wanted[0], wanted[1] - 1, wanted[2], hour, minute))
  // 31 February would be a day in March.
  const isReal = [date.year(), date.month() + 1, date.date()].join() === wanted.join() && hour < 24 && minute < 60
  return isReal && wanted[0] > 1000 ? { date, isTimed: Boolean(time) } : null
}
