import type { SettingEntry, SettingsGroup, SettingType } from '@/core/settings/catalogue/records'

/** What the server holds, by the names of the settings. */
export type StoredValues = Map<string, unknown>

export function readJson(text: unknown): unknown {
  if (typeof text !== 'string') return text
  try {
    return JSON.parse(text)
  } catch {
    return null
  }
}

export function toInteger(value: unknown) {
  const number = Number.parseInt(String(value), 10)
  return Number.isNaN(number) ? null : number
}

const readers: Partial<Record<SettingType | 'switch', (value: unknown) => unknown>> = {
  switch: (value) => !['0', 'false'].includes(String(value)) && Boolean(value),
  integer: toInteger,
  datetime: (value) => value || null,
  multi_select(value) {
    const list = readJson(value)
    return Array.isArray(list) ? list : []
  },
}

/** A setting as it stands: the stored value where there is one, be it off or empty, else the default. */
export function readValue(entry: SettingEntry, stored: StoredValues) {
  const value = stored.get(entry.name)
  if (value === undefined || value === null) return entry.value
  return (readers[entry.type ?? 'switch'] ?? ((text) => text))(value)
}

/** The value in the form in which the server stores it. */
export const toStored = ({ type }: SettingEntry, value: unknown) =>
  type === 'multi_select' ? value && JSON.stringify(value) : type === 'datetime' ? value || null : value

/**
 * The settings of a group are saved together. A long text that nobody has written yet is left out: its translated
 * default would be stored in the language of whoever saves.
 */
export const toRequest = ({ settings }: SettingsGroup, stored: StoredValues, changed: string, value: unknown) =>
  settings
    .filter(({ disabled, type, name }) => !disabled && !(type === 'long_text' && !stored.has(name)))
    .map((entry) => ({ ...entry, value: entry.name === changed ? value : toStored(entry, readValue(entry, stored)) }))

type Item = Pick<SettingEntry, 'allowEntities' | 'manageableOnly' | 'needed'>
/** Whether a section, or an entry of one, is shown. */
export const isOffered = (item: Item, isOn: (name: string) => boolean, hasUnit: boolean) =>
  (!hasUnit || Boolean(item.allowEntities)) && !item.manageableOnly && (!item.needed || isOn(item.needed))
