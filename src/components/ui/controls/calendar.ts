import type { Dayjs, ManipulateType } from 'dayjs'
import { toClock } from '@/core/moments'

export type DateValue = Date | string | number | null | undefined
export type CalendarView = 'days' | 'months' | 'years'
/** The smallest part of the moment that is chosen. */
export type Precision = 'month' | 'day' | 'hour' | 'minute'
export const hasTime = (precision: Precision) => precision === 'hour' || precision === 'minute'

/** On the platform's clock, like every date in here. */
export interface Bounds {
  min?: Dayjs | null
  max?: Dayjs | null
}

export interface DateOptions {
  min?: DateValue
  max?: DateValue
  placeholder?: string
  /** How the date reads in the field. */
  format?: string
  /** What the calendar shows first. */
  firstView?: CalendarView
  /** The model is a text of this pattern instead of a date. */
  valueFormat?: string
  /**
   * The end of something. Without a time it is the evening of its day, where a start is the morning; or, `soon`, half an
   * hour after a start on the same day.
   */
  ends?: 'evening' | 'soon'
  disabled?: boolean
}

interface ViewRules {
  unit: 'day' | 'month' | 'year'
  columns: number
  cells: number
  page: [amount: number, unit: ManipulateType]
  /** What a cell shows, and its name in full. */
  text: string
  name: string
  wider?: CalendarView
  narrower?: CalendarView
  getFirst: (shown: Dayjs) => Dayjs
  getTitle: (shown: Dayjs) => string
}

const getDecade = (date: Dayjs) => date.startOf('year').subtract(date.year() % 10, 'year')

export const views: Record<CalendarView, ViewRules> = {
  days: {
    unit: 'day',
    columns: 7,
    cells: 42,
    page: [1, 'month'],
    text: 'D',
    name: 'dddd D MMMM YYYY',
    wider: 'months',
    getFirst: (shown) => shown.startOf('month').startOf('week'),
    getTitle: (shown) => shown.format('MMMM YYYY'),
  },
  months: {
    unit: 'month',
    columns: 3,
    cells: 12,
    page: [1, 'year'],
    text: 'MMM',
    name: 'MMMM YYYY',
    wider: 'years',
    narrower: 'days',
    getFirst: (shown) => shown.startOf('year'),
    getTitle: (shown) => shown.format('YYYY'),
  },
  years: {
    unit: 'year',
    columns: 3,
    cells: 12,
    page: [10, 'year'],
    text: 'YYYY',
    name: 'YYYY',
    narrower: 'months',
    getFirst: (shown) => getDecade(shown).subtract(1, 'year'),
    getTitle: (shown) => `${getDecade(shown).year()} – ${getDecade(shown).year() + 9}`,
  },
}

/** The rows of a page. */
export function getRows(view: CalendarView, shown: Dayjs) {
  const { unit, columns, cells, getFirst } = views[view]
  const first = getFirst(shown)
  const dates = Array.from({ length: cells }, (_, index) => first.add(index, unit))
  return Array.from({ length: cells / columns }, (_, row) => dates.slice(row * columns, (row + 1) * columns))
}

/** A cell may be chosen when any moment of it lies within the bounds. */
export const isWithin = (date: Dayjs, { min, max }: Bounds, unit: Precision | 'year') =>
  !(min && date.isBefore(min, unit)) && !(max && date.isAfter(max, unit))

/** Where a key leads from a date; null for keys that mean nothing here. */
export function moveBy(key: string, from: Dayjs, view: CalendarView) {
  const { unit, columns, page } = views[view]
  const first = getRows(view, from)
    .flat()
    .findIndex((date) => date.isSame(from, unit))
  const moves: Record<string, () => Dayjs> = {
    ArrowLeft: () => from.subtract(1, unit),
    ArrowRight: () => from.add(1, unit),
    ArrowUp: () => from.subtract(columns, unit),
    ArrowDown: () => from.add(columns, unit),
    Home: () => from.subtract(first % columns, unit),
    End: () => from.add(columns - 1 - (first % columns), unit),
    PageUp: () => from.subtract(...page),
    PageDown: () => from.add(...page),
  }
  return moves[key]?.() ?? null
}

/** The nearest moment of the precision that the bounds allow. */
export function clamp(date: Dayjs, { min, max }: Bounds, precision: Precision) {
  const rounded = date.startOf(precision)
  if (!hasTime(precision)) return rounded
  if (min && rounded.isBefore(min)) {
    const start = min.startOf(precision)
    return start.isBefore(min) ? start.add(1, precision) : start
  }
  return max && rounded.isAfter(max) ? max.startOf(precision) : rounded
}

const morning = 8

/**
 * The time of a day for which nobody has named one: the morning, or for an end the evening, as its day still counts. Where
 * that isn't to come any more, or not after the earliest moment that is allowed, it is the next half hour or, for whole
 * hours, the next hour.
 */
export function proposeTime(day: Dayjs, bounds: Bounds, precision: Precision, ends?: DateOptions['ends']) {
  const { min } = bounds
  const start = min?.isSame(day, 'day') ? min : null
  if (ends === 'evening' || (ends && !start)) return clamp(day.endOf('day'), bounds, precision)
  const step = precision === 'hour' ? 60 : 30
  const getNext = (from: Dayjs) => {
    const next = from.startOf('hour').add((Math.floor(from.minute() / step) + 1) * step, 'minute')
    return next.isSame(from, 'day') ? next : from
  }
  const now = toClock()
  const earliest = [start, now.isSame(day, 'day') ? now : null].reduce((one, other) =>
    one && other?.isBefore(one) ? one : (other ?? one),
  )
  const first = day.startOf('day').hour(morning)
  return clamp(earliest && !first.isAfter(earliest) ? getNext(earliest) : first, bounds, precision)
}

/** The chosen day, at the hour that was chosen before or at one that suits. */
export function pickDay(
  day: Dayjs,
  current: Dayjs | null,
  bounds: Bounds,
  precision: Precision,
  ends?: DateOptions['ends'],
) {
  if (!current && hasTime(precision)) return proposeTime(day, bounds, precision, ends)
  return clamp(day.hour(current?.hour() ?? 0).minute(current?.minute() ?? 0), bounds, precision)
}
