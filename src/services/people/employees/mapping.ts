/*
 * Describes how the columns of a staff list map to fields, and prepares a stored configuration for
 * its form. Column choices are texts that hold a position, so that they can equal the `value` of
 * an entry in `columns` or of `forcedValue`. Reading goes through `getMapping`, which copes with
 * the server's empty lists, and `toConfigForm` builds on it to return a new configuration.
 */
import type { EmployeeImportConfig, EmployeeMapping } from './records'

/**
 * Used alone for the positions 0 to 25 and after an "A" for 26 to 51, so AC is 26 + 2 = 28.
 * `forcedValue` takes the next number, 52, from the length of `columns`, so adding columns would
 * move it.
 */
const letters = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ']

/** The columns of a spreadsheet, from A to AZ. */
export const columns = [...letters, ...letters.map((letter) => `A${letter}`)].map((name, index) => ({
  name,
  value: String(index),
}))
/** Instead of a column: the same value for everybody in the file. */
export const forcedValue = { name: 'UI_FORCED_VALUE', value: String(columns.length) }

/**
 * `toConfigForm` converts only the fields of the kind "column"; formats and switches keep the
 * value they have.
 */
type Kind = 'column' | 'format' | 'switch'

/** The fields that a staff list can contain, in the order of the form. */
export const mappedFields: { name: string; label: string; kind: Kind }[] = [
  { name: 'ignore_first_row', label: 'UI_SKIP_FIRST_ROW', kind: 'switch' },
  { name: 'last_name', label: 'UI_LAST_NAME', kind: 'column' },
  { name: 'first_name', label: 'UI_FIRST_NAME', kind: 'column' },
  { name: 'email', label: 'UI_EMAIL', kind: 'column' },
  { name: 'registration_number', label: 'UI_EMPLOYEE_NUMBER', kind: 'column' },
  { name: 'key', label: 'UI_SYNCHRONISATION_COLUMN', kind: 'column' },
  { name: 'birth_date', label: 'UI_DATE_BIRTH', kind: 'column' },
  { name: 'birth_date_format', label: 'UI_FORMAT_DATE_BIRTH', kind: 'format' },
  { name: 'out_date', label: 'UI_LEAVING_DATE', kind: 'column' },
  { name: 'out_date_format', label: 'UI_FORMAT_LEAVING_DATE', kind: 'format' },
  { name: 'in_date', label: 'UI_JOINING_DATE', kind: 'column' },
  { name: 'in_date_format', label: 'UI_FORMAT_JOINING_DATE', kind: 'format' },
  { name: 'phone_number', label: 'UI_PHONE_NUMBER', kind: 'column' },
  { name: 'lang', label: 'UI_LANGUAGE', kind: 'column' },
  { name: 'password', label: 'UI_PASSWORD_IF_USER_CREATED_AUTOMATICALLY', kind: 'column' },
  { name: 'UTF8', label: 'UI_DATA_UTF_8', kind: 'switch' },
  { name: 'remove_double_quote', label: 'UI_REMOVE', kind: 'switch' },
  { name: 'create_user', label: 'UI_CREATE_USER_AUTOMATICALLY', kind: 'switch' },
  { name: 'override_default_population', label: 'UI_OVERRIDE_MAIN_POPULATION_ELECTED', kind: 'switch' },
  { name: 'update_password', label: 'UI_ALWAYS_UPDATE_PASSWORDS', kind: 'switch' },
]

/**
 * Zero and false count as set. A plain truth test would lose column A, whose position is 0.
 */
const isSet = (value: unknown) => value !== undefined && value !== null && value !== ''

/**
 * Returns the configuration's own map, not a copy, so changing the result changes the
 * configuration. A list or nothing gives a new empty map.
 */
export const getMapping = ({ configs }: EmployeeImportConfig): EmployeeMapping =>
  Array.isArray(configs) ? {} : (configs ?? {})
/** Whether the staff list contains this field. */
export const isMapped = (config: EmployeeImportConfig, field: string) => isSet(getMapping(config)[field])

/**
 * The number 0 becomes "0", while an empty text becomes null like a missing value.
 */
const toText = (value: unknown) => (isSet(value) ? String(value) : null)

/** Converts a configuration for its form: columns become texts, and empty lists from the server become maps. */
export function toConfigForm(config: EmployeeImportConfig): EmployeeImportConfig {
  const mapping = getMapping(config)
  // Fields that the mapping lacks stay absent instead of being added as null.
  const chosen = mappedFields.filter(({ name, kind }) => kind === 'column' && name in mapping)
  // The converted values must follow `...mapping` to replace the originals: { email: 3, key: '' }
  // becomes { email: '3', key: null }.
  return {
    ...config,
    configs: {
      ...mapping,
      ...Object.fromEntries(chosen.map(({ name }) => [name, toText(mapping[name])])),
      ...(mapping.levels && {
        levels: mapping.levels.map((level) => ({
          ...level,
          levelIndex: toText(level.levelIndex),
          column: toText(level.column),
        })),
      }),
    },
    custom_values: Array.isArray(config.custom_values) ? {} : (config.custom_values ?? {}),
  }
}
