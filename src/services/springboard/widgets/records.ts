export interface KeyValue {
  key: string
  value?: unknown
}

/** One setting of a kind of widget, with its default. */
export type WidgetFieldDefinition = KeyValue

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
  extra_data?: {
    color?: string
    missions?: BadgeColors
    realizations?: BadgeColors
    essentials?: BadgeColors
  } | null
  navbar_config?: SpringboardConfig | null
}
