import dayjs, { type Dayjs } from 'dayjs'
import { toClock } from '@/core/moments'
import { hasTime, isWithin, type Bounds, type Precision } from './calendar'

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

/** Two digits mean a year of this century, or of the last one where this one lies far ahead: "80" of a birth date. */
function completeYear(year: string) {
  if (year.length !== 2) return Number(year)
  const inThisCentury = 2000 + Number(year)
  return inThisCentury > toClock().year() + 20 ? inThisCentury - 100 : inThisCentury
}

/**
 * The years that a day without one may mean, the likeliest first: this one. At its turn, January belongs to the next one,
 * and December to the last one.
 */
function findYears(month: string) {
  const now = toClock()
  const year = now.year()
  return [year + Math.trunc((now.month() + 1 - Number(month)) / 10), year, year + 1, year - 1]
}

/** The time at the end, also behind the word that people write before it, as our own screens do: "30/12/26 à 09:11". */
const timeAtEnd = /(?:^|[\s,])\s?(?:(?:à|at|a las|alle|às|um|om|в)\s)?(\d{1,2})\s*[:hH]\s*(\d{2})?$/i

/** In days. Whoever means a day that is further away names its year: else yesterday would be one of next year. */
const halfYear = 183

/**
 * The date that somebody has typed, in the order of their language or with the year first. Without a year, it is a near one
 * that the field takes. Null when there is no such date. Only a time that was typed stands in it: `isTimed` tells.
 */
export function readTyped(
  typed: string,
  precision: Precision,
  bounds: Bounds = {},
): { date: Dayjs; isTimed: boolean } | null {
  const time = hasTime(precision) ? timeAtEnd.exec(typed.trimEnd()) : null
  const text = time ? typed.slice(0, time.index) : typed
  if (/[^\d\s./年月日-]/.test(text)) return null
  const [yearAt, monthAt, dayAt] = getOrder()
  let parts: string[] = text.match(/\d+/g) ?? []
  if (parts.length === 1 && /^(\d{6}|\d{8})$/.test(parts[0])) parts = split(parts[0], yearAt)

  const isYearFirst = parts[0]?.length === 4
  let years: number[] | undefined
  let [year = '', month, day] = isYearFirst ? parts : [parts[yearAt], parts[monthAt], parts[dayAt]]
  if (precision === 'month' && parts.length === 2) [year, month, day] = isYearFirst ? parts : [parts[1], parts[0]]
  else if (parts.length === 2 && !isYearFirst) {
    const [first, second] = parts
    ;[month, day] = monthAt < dayAt ? [first, second] : [second, first]
    years = findYears(month)
  } else if (parts.length !== 3) return null

  const now = toClock()
  const [hour, minute] = [Number(time?.[1] ?? 0), Number(time?.[2] ?? 0)]
  const dates = (years ?? [completeYear(year)]).flatMap((each) => {
    const wanted = [each, Number(month), Number(day ?? 1)]
    const date = dayjs.utc(Date.UTC(wanted[0], wanted[1] - 1, wanted[2], hour, minute))
    // 31 February would be a day in March.
    const isReal = [date.year(), date.month() + 1, date.date()].join() === wanted.join() && each > 1000
    const isMeant = !years || each === now.year() || Math.abs(date.diff(now, 'day')) < halfYear
    return isReal && isMeant && hour < 24 && minute < 60 ? [date] : []
  })
  const date = dates.find((each) => isWithin(each, bounds, 'day')) ?? dates[0]
  return date ? { date, isTimed: Boolean(time) } : null
}
