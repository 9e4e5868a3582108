import { count, listIfSent, maybe, number, shape, text } from '@/core/answerShapes'

export interface KeyValue {
  key: string
  value?: unknown
}

/** A chosen record: a workspace, a category, a tag, an icon … */
export interface PickedItem<Value = number> {
  value: Value
  name: string
  category?: { id: number }
}

/**
 * True if another setting has this value, or one of several values separated by "|". With "!=", true if it has none of
 * them.
 */
export interface WidgetCondition {
  key: string
  operator: '=' | '!='
  value: string | number | boolean
}

/** The field for a setting that is more than a text, a number or a choice. */
export type WidgetPicker =
  | 'organizationUnits'
  | 'campaigns'
  | 'blogArticles'
  | 'categoryBlogArticles'
  | 'feeds'
  | 'categories'
  | 'tags'
  | 'sharedDocumentCategories'
  | 'icons'
  | 'routes'
  | 'ambassador'
  | 'colors'
  | 'image'
  | 'repeater'
  | 'customizer'

/** A setting of a kind of widget, with its default. */
export interface WidgetFieldDefinition extends KeyValue {
  /** A translation key or the text itself: show it with `t`. */
  name: string
  /** What to choose or write there. */
  hint?: string
  values?: { name: string; value: string | boolean }[]
  min?: number
  max?: number
  step?: number
  unit?: string
  special?: WidgetPicker
  /** A text that is a web address. */
  isLink?: boolean
  /** The address may be that of a data feed, which people choose by its name. */
  canBeFeed?: boolean
  /** Without this, only one record can be chosen. */
  multiple?: boolean
  /** A choice that can't be left empty. */
  required?: boolean
  disabled?: boolean
  condition?: WidgetCondition
  /** Used instead of `condition`. */
  conditions?: WidgetCondition[]
  atLeastOneConditionIsTrue?: boolean
  /** Not copied when the widget is imported. */
  ignoreFromImport?: boolean
  /** The key under which older records store the value. */
  migrateFromKey?: string
  /** For a list: the settings of each row. */
  fields?: WidgetFieldDefinition[]
}

/** A kind of widget with all its settings. */
export interface WidgetKind {
  name: string
  type: string
  fields: WidgetFieldDefinition[]
  styling: WidgetFieldDefinition[]
}

/** The settings of a position as a whole, such as the navigation bar. */
export interface SpringboardConfig {
  position?: number
  styling?: KeyValue[]
}

/** A value of any kind. Only its lists are made whole, however deep they lie. */
function fillGaps(value: unknown): object {
  const entries = value as Record<string, unknown>
  if (typeof value !== 'object' || !value) return entries
  for (const name in entries) entries[name] = fillGaps(entries[name])
  return '0' in value ? Object.values(value) : value
}
const settings = listIfSent(shape<KeyValue>({ value: maybe({ read: fillGaps }) }))

export const springboardConfigShape = shape<SpringboardConfig>({ position: number, styling: settings })

type BadgeColors = { color?: string } | null

/** A widget of the springboard or of the feed's columns, or an entry of the navigation bar. */
export interface WidgetConfig {
  id?: number | null
  type: string
  name?: string
  position?: number
  order?: number
  fields?: KeyValue[]
  styling?: KeyValue[]
  organizational_units?: { id?: number; name: string }[]
  excluded_organizational_units?: { id?: number; name: string }[]
  extra_data?: {
    color?: string
    missions?: BadgeColors
    realizations?: BadgeColors
    essentials?: BadgeColors
  } | null
  navbar_config?: SpringboardConfig | null
}

export const widgetConfigShape = shape<WidgetConfig>({
  position: number,
  order: number,
  fields: settings,
  styling: settings,
  organizational_units: listIfSent(shape({ name: text })),
  excluded_organizational_units: listIfSent(shape({ name: text })),
  navbar_config: springboardConfigShape,
})

/** Clicks on a widget in the last 24 hours, 7 days and 30 days: how many people, and how often. */
export interface WidgetHistoryStats {
  uniqueCount1: number
  uniqueCount7: number
  uniqueCount30: number
  totalCount1: number
  totalCount7: number
  totalCount30: number
}

export const widgetHistoryStatsShape = shape<WidgetHistoryStats>({
  uniqueCount1: count,
  uniqueCount7: count,
  uniqueCount30: count,
  totalCount1: count,
  totalCount7: count,
  totalCount30: count,
})
