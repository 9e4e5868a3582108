export type SettingType = 'integer' | 'text' | 'long_text' | 'select' | 'multi_select' | 'datetime'

export interface Choice {
  label: string
  value: string | number
}

interface Marks {
  /** The platform switch that must be on for this to be offered. */
  needed?: string
  /** Also offered while one organisational unit's settings are edited. */
  allowEntities?: boolean
  /** Offered in each user's preferences only. */
  manageableOnly?: boolean
  is_v5?: boolean
}

interface EntryMarks extends Marks {
  /** Without one, the entry is a switch. */
  type?: SettingType
  /** Each user may set it for themselves. */
  manageable?: boolean
  /** In the preferences, the entry that must be on for this one to be offered. */
  conditionalDisplay?: string
  /** Shown, never changed nor saved. */
  disabled?: boolean
}

export interface SettingEntry extends EntryMarks {
  name: string
  label: string
  /** The default, until the stored value is laid over it. */
  value: unknown
  choices?: Choice[]
  format?: string
}

export interface SettingsGroup extends Marks {
  title: string
  settings: SettingEntry[]
}

/** The label is a translation key or a fixed text. A function as `value` computes the default. */
type Row = [name: string, label: string, marks?: EntryMarks & { value?: unknown; choices?: Choice[] }]

export interface GroupTable extends Marks {
  title: string
  rows: Row[]
}

export const perUnit = { allowEntities: true }
