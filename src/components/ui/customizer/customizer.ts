/** An entry of the customizer: a group of entries, or with a `key` a value of the page's style. */
export interface CustomizerItem {
  name: string
  icon?: string
  values?: CustomizerItem[]
  expanded?: boolean
  /** The CSS custom property that it sets. */
  key?: string
  /** A number with its unit, chosen between `min` and `max`; without it, a colour. */
  unit?: string
  min?: number
  max?: number
  step?: number
}

/** The properties that have been changed, with their unit; null when none has. */
export type CustomizerValues = Record<string, string> | null

export const isWithInputs = (children: CustomizerItem[]) => children.every(({ key }) => key)

export const hasValue = (values: CustomizerValues | undefined, { key }: CustomizerItem) =>
  Boolean(values && key && key in values)

/** What the page shows as long as nobody has chosen a value. */
const getDefaultValue = ({ key }: CustomizerItem) =>
  getComputedStyle(document.documentElement).getPropertyValue(key!).trim().toLowerCase()

export function getValue(values: CustomizerValues | undefined, item: CustomizerItem, withoutUnit = false) {
  const value = hasValue(values, item) ? values![item.key!] : getDefaultValue(item)
  return withoutUnit && item.unit ? value.replace(item.unit, '') : value
}

/** An empty input changes nothing. */
export function setValue(values: CustomizerValues | undefined, item: CustomizerItem, input: string): CustomizerValues {
  return input ? { ...values, [item.key!]: input + (item.unit ?? '') } : (values ?? null)
}

export function removeValue(values: CustomizerValues | undefined, item: CustomizerItem): CustomizerValues {
  const rest = Object.entries(values ?? {}).filter(([key]) => key !== item.key)
  return rest.length ? Object.fromEntries(rest) : null
}
