import { toMoment } from '@/core/moments'
import { figureFormat } from '@/core/translations/figures'
import { t } from '@/core/translations/translate'
import type { LevelDay, SharedTagViews } from './records'

/** The period for which connections are counted. */
export type MeasureWindow = 'daily' | 'weekly' | 'monthly'

export interface Series {
  label: string
  /** One for each label below the chart; null leaves a gap. */
  values: (number | null)[]
  color: string
  /** What it counts, in a few words. */
  hint?: string
  /** Unique in its chart, and the same on each visit, so that a hidden line stays hidden. */
  name?: string
}

/** One point of a chart: when it was, and what its rates are made of. */
interface ChartDay {
  /** Short, to stand below the chart. */
  tick: string
  title: string
  note?: string
}

export interface Figures {
  labels: string[]
  days?: ChartDay[]
  series: Series[]
}

interface SeriesOptions {
  /** The tags whose reach is shown, joined by ",". */
  tagIds?: string | null
  hidesBusinessDays?: boolean
  hidesSaturdays?: boolean
  hasStrictReach?: boolean
}

const connections = {
  daily: 'uniqueConnections',
  weekly: 'lastPastWeekConnections',
  monthly: 'lastPastMonthConnections',
} as const

const lengths: Record<MeasureWindow, number> = { daily: 1, weekly: 7, monthly: 30 }

const count = (value: number | string | undefined) => Math.trunc(Number(value)) || 0
const toValue = (value: unknown) => (value == null || value === '' || isNaN(Number(value)) ? null : Number(value))

/** In percent with two decimals; null when the whole is 0. */
const rate = (part: number | null, whole: number | null) =>
  whole && part !== null ? Math.round((10_000 * part) / whole) / 100 : null

function getRates(day: LevelDay, window: MeasureWindow) {
  const active = count(day.employeeWithUserCount)
  const staff = active + count(day.employeeWithoutUserCount)
  const connected = count(day[connections[window]])
  const usage = rate(connected, staff)
  return { connected, staff, usage, retention: rate(usage, rate(active, staff)) }
}

const label = 'DD/MM/YYYY'
/** Says whom the rates of a day are about, and since when their connections count. */
function describeDay(day: LevelDay, window: MeasureWindow): ChartDay {
  const last = toMoment(day.createdAt)
  const first = last.subtract(lengths[window] - 1, 'day')
  const { connected, staff } = getRates(day, window)
  const numbers = { count: figureFormat(connected), total: figureFormat(staff) }
  return {
    tick: last.format('D MMM'),
    title: window === 'daily' ? last.format(label) : `${first.format(label)} – ${last.format(label)}`,
    note: staff ? t('UI_PEOPLE_SIGNED_X_X', numbers) : undefined,
  }
}

const padZero = (text: string, width = 2) => text.padStart(width, '0')

/** The opposite colour: "#1a2b3c" gives "#e5d4c3". */
export function invertColor(color: string) {
  const short = color.replace(/^#/, '')
  const digits = short.length === 3 ? short.replace(/./g, '$&$&') : short
  if (!/^[\da-f]{6}$/i.test(digits)) throw new Error('Invalid HEX color.')
  return `#${digits.replace(/../g, (pair) => padZero((255 - parseInt(pair, 16)).toString(16)))}`
}

const unknownColor = '#808080'
function getColors(color: string) {
  try {
    const opposite = invertColor(color)
    return [invertColor(opposite), opposite]
  } catch {
    return [unknownColor, unknownColor]
  }
}

function readViews(text: string | null | undefined): SharedTagViews[] {
  try {
    return Object.values(JSON.parse(text || '[]') ?? [])
  } catch {
    return []
  }
}

/** The reach of the posts with each of these tags. */
function getReach(days: LevelDay[], window: MeasureWindow, { tagIds, hasStrictReach }: SeriesOptions): Series[] {
  if (window === 'daily' || !tagIds) return []
  const [field, length] =
    window === 'weekly'
      ? (['sharedTagsPastWeekViews', 'week'] as const)
      : (['sharedTagsPastMonthViews', 'month'] as const)
  const views = days.map((day) => readViews(day[field]))
  return tagIds.split(',').flatMap((tagId) => {
    const own = views.map((each) => each.find(({ id }) => String(id) === tagId.trim()))
    // Only the figures name a tag. Until they are there, its lines have their room.
    const known = days.length ? own.findLast(Boolean) : { name: '…', color: unknownColor }
    if (!known) return []
    const [color, opposite] = getColors(known.color)
    const getValues = (kind: 'reach' | 'strictReach') => own.map((view) => toValue(view?.[length]?.[kind]))
    return [
      {
        label: known.name,
        values: getValues('reach'),
        color,
        hint: t('UI_SHARE_FEEDS_WHICH_POST_APPEARED'),
        name: tagId,
      },
      ...(hasStrictReach
        ? [
            {
              label: `${known.name} ${t('UI_EXPLICIT')}`,
              values: getValues('strictReach'),
              color: opposite,
              hint: t('UI_SHARE_FOLLOWERS_WHO_READ_POST'),
              name: `${tagId} strict`,
            },
          ]
        : []),
    ]
  })
}

/** The lines of a level's chart. */
export function getLevelSeries(days: LevelDay[], window: MeasureWindow, options: SeriesOptions = {}): Figures {
  const rates = days.map((day) => getRates(day, window))
  const getValues = (field: keyof LevelDay) => days.map((day) => toValue(day[field]))
  const ratios: Record<MeasureWindow, [label: string, field: keyof LevelDay, color: string, isHidden?: boolean][]> = {
    daily: [],
    weekly: [
      ['UI_BDR_7_D_LABEL', 'lastPassWeekBusinessDaysRatio', 'rgb(57, 29, 129)', options.hidesBusinessDays],
      [
        'UI_BDR_7_D_MON_SAT_LABEL',
        'lastPassWeekBusinessDaysRatioWithSaturday',
        'rgb(57, 29, 29)',
        options.hidesSaturdays,
      ],
    ],
    monthly: [
      ['UI_BDR_30_D_LABEL', 'lastMonthBusinessDaysRatio', 'rgb(157, 129, 29)', options.hidesBusinessDays],
      [
        'UI_BDR_30_D_MON_SAT_LABEL',
        'lastMonthBusinessDaysRatioWithSaturday',
        'rgb(157, 229, 29)',
        options.hidesSaturdays,
      ],
    ],
  }
  return {
    labels: days.map(({ createdAt }) => toMoment(createdAt).format(label)),
    days: days.map((day) => describeDay(day, window)),
    series: [
      {
        label: t('UI_USAGE_RATE'),
        values: rates.map(({ usage }) => usage),
        color: 'rgb(75, 192, 192)',
        hint: t('UI_SHARE_HEADCOUNT_SIGNED'),
      },
      {
        label: t('UI_RETENTION_RATE'),
        values: rates.map(({ retention }) => retention),
        color: 'rgb(164,23,23)',
        hint: t('UI_SHARE_ACTIVATED_ACCOUNTS_SIGNED'),
      },
      ...ratios[window]
        .filter(([, , , isHidden]) => !isHidden)
        .map(([label, field, color]) => ({
          label: t(label),
          values: getValues(field),
          color,
          name: field.replace(/^last(PassWeek|Month)/, ''),
          hint: t(field.endsWith('WithSaturday') ? 'UI_SHARE_DAYS_MONDAY_SATURDAY_SIGN' : 'UI_SHARE_WORKING_DAYS_SIGN'),
        })),
      ...getReach(days, window, options),
    ],
  }
}

/** With two decimals. Days without a value are left out; if no day has one, this returns a dash. */
export function getAverage(values: (number | null)[]) {
  const known = values.filter((value) => value !== null)
  if (!known.length) return '–'
  const sum = known.reduce((total, value) => total + value, 0)
  // The small addition makes values such as 1.005 round up although they can't be stored exactly.
  return (Math.round((100 * sum) / known.length + 1e-7) / 100).toFixed(2)
}

/** The averages shown beside a level's chart. */
export function getLevelAverages(days: LevelDay[], window: MeasureWindow, options: SeriesOptions = {}) {
  const rates = days.map((day) => getRates(day, window))
  const average = (field: keyof LevelDay) => getAverage(days.map((day) => toValue(day[field])))
  const { hidesBusinessDays, hidesSaturdays } = options
  const lines: [label: string, value: string, isHidden?: boolean][] = [
    ['UI_USAGE_RATE_LABEL', getAverage(rates.map(({ usage }) => usage))],
    ['UI_RETENTION_RATE_LABEL', getAverage(rates.map(({ retention }) => retention))],
    ['UI_BDR_7_D', average('lastPassWeekBusinessDaysRatio'), hidesBusinessDays],
    ['UI_BDR_7_D_MON_SAT', average('lastPassWeekBusinessDaysRatioWithSaturday'), hidesSaturdays],
    ['UI_BDR_30_D', average('lastMonthBusinessDaysRatio'), hidesBusinessDays],
    ['UI_BDR_30_D_MON_SAT', average('lastMonthBusinessDaysRatioWithSaturday'), hidesSaturdays],
  ]
  return lines.filter(([, , isHidden]) => !isHidden).map(([label, value]) => ({ label, value }))
}
