export interface KeyValue {
  key: string
  value?: unknown
}

/** What somebody has picked for a setting: a workspace, a category, a tag, an icon … */
export interface PickedItem<Value = number> {
  value: Value
  name: string
  category?: { id: number }
}

/** Holds when a sibling has this value, or one of several with "|" between them; "!=" when it has none of them. */
export interface WidgetCondition {
  key: string
  operator: '=' | '!='
  value: string | number | boolean
}

/** The editor's control for a setting that is more than a text, a number or a choice. */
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

/** One setting of a kind of widget, with its default. */
export interface WidgetFieldDefinition extends KeyValue {
  /** The key of a text, or the text itself: show it with `t`. */
  name: string
  values?: { name: string; value: string | boolean }[]
  min?: number
  max?: number
  step?: number
  unit?: string
  special?: WidgetPicker
  /** Pickers of content hold one entry without it. */
  multiple?: boolean
  /** A choice that can't be left empty. */
  required?: boolean
  disabled?: boolean
  condition?: WidgetCondition
  /** In place of `condition`. */
  conditions?: WidgetCondition[]
  atLeastOneConditionIsTrue?: boolean
  /** An import leaves it at its default. */
  ignoreFromImport?: boolean
  /** Where older records keep the value. */
  migrateFromKey?: string
  /** The settings of one row, for a repeater. */
  fields?: WidgetFieldDefinition[]
}

/** A kind of widget and everything that can be set on it. */
export interface WidgetKind {
  name: string
  type: string
  fields: WidgetFieldDefinition[]
  styling: WidgetFieldDefinition[]
}

/** The look of a whole position, such as the navigation bar. */
export interface SpringboardConfig {
  position?: number
  styling?: KeyValue[]
}

export type BadgeColors = { color?: string } | null

/** One configured block: of the springboard, of the feed's columns, or of the navigation bar. */
export interface WidgetConfig {
  id?: number | null
  type: string
  name?: string
  position?: number
  order?: number
  fields?: KeyValue[]
  styling?: KeyValue[]
  organizational_units?: { id: number; name: string }[]
  excluded_organizational_units?: { id: number; name: string }[]
  extra_data?: {
    color?: string
    missions?: BadgeColors
    realizations?: BadgeColors
    essentials?: BadgeColors
  } | null
  navbar_config?: SpringboardConfig | null
}

/** Clicks on a widget in the last 24 hours, 7 days and 30 days: how many people, and how often. */
export interface WidgetHistoryStats {
  uniqueCount1: number
  uniqueCount7: number
  uniqueCount30: number
  totalCount1: number
  totalCount7: number
  totalCount30: number
}
