/*
 * Builds the form and the edit panel for the configuration of a staff list import, which says what
 * column of the file feeds what data. Fields write to dotted names such as configs.email.
 * ConfigPanel flattens the two maps of a configuration into such names and puts them together
 * again, so that changes of two people are joined column by column. When both changed the same
 * one, the labels given to the panel name the field and show the column as people know it.
 */
import { EditPanel } from '@/components/ui/editing/editPanel'
import { toReadable } from '@/components/ui/editing/values'
import { group, list, number, select, text, tick, translated, type FormField } from '@/components/ui/form/fields'
import { punctuate } from '@/core/translations/punctuation'
import { t } from '@/core/translations/translate'
import { ImportEmployees } from '@/services/people/employees/importEmployees'
import { columns, forcedValue, getMapping, mappedFields, toConfigForm } from '@/services/people/employees/mapping'
import type { EmployeeImportConfig } from '@/services/people/employees/records'
import type { LevelConfig } from '@/services/people/organisation/records'

/**
 * Looks among the columns and the entry for a forced value by strict equality, so '2' finds its
 * column but the number 2 wouldn't match a text. What isn't found is shown by toReadable.
 */
const nameOfColumn = (value: unknown) =>
  [...columns, ...translated([forcedValue])].find((column) => column.value === value)?.name ?? toReadable(value)

/**
 * The two members whose entries are compared one by one; the rest of the configuration is compared
 * member by member.
 */
const maps = ['configs', 'custom_values'] as const

class ConfigPanel extends EditPanel<EmployeeImportConfig> {
  /** Each column is a field of its own, for two people may set different ones. */
  protected toFields(config: EmployeeImportConfig) {
    // An email set to '2' in configs becomes the pair 'configs.email' and '2'.
    const members = maps.flatMap((map) =>
      Object.entries(config[map]).map(([name, value]) => [`${map}.${name}`, value] as const),
    )
    // The maps themselves are blanked, or a change to one column would also count as a change to
    // the whole map.
    return { ...config, configs: undefined, custom_values: undefined, ...Object.fromEntries(members) }
  }
  /**
   * The reverse of toFields.
   */
  protected fromFields(fields: object) {
    const config: Record<string, unknown> = {}
    const inside: Record<string, Record<string, unknown>> = { configs: {}, custom_values: {} }
    for (const [key, value] of Object.entries(fields)) {
      // 'configs.email' gives the map 'configs' and the name 'email', while 'type' has no second
      // part and goes back to the top level. A new map must be added to `inside` as well as to
      // `maps`, or the assignment below fails.
      const [map, name] = key.split('.')
      if (name) inside[map][name] = value
      else config[key] = value
    }
    // `inside` comes last, so that the rebuilt maps replace the undefined ones that toFields left.
    // A map without entries comes back as an empty object.
    return { ...config, ...inside } as unknown as EmployeeImportConfig
  }
}

export const configPanel = new ConfigPanel({
  name: 'add_edit_config',
  // Ids are compared as numbers, so 3 and '3' are the same configuration. One that has been
  // deleted gives undefined.
  load: async ({ id }) => (await ImportEmployees.getAllConfigs()).find((config) => Number(config.id) === Number(id)),
  save: (config) => ImportEmployees.saveConfig(config),
  toForm: toConfigForm,
  // A function, so that the labels are translated when they are asked for and not when the module
  // loads.
  labels: () =>
    Object.fromEntries(
      mappedFields.map(({ name, label }) => [`configs.${name}`, { text: t(label), show: nameOfColumn }]),
    ),
})

/**
 * Makes new maps at each call, so that the columns chosen for one configuration never show up in
 * the next.
 */
export const blankConfig = (): EmployeeImportConfig => ({
  name: '',
  type: '',
  connexion_type: '',
  label_connexion_button: '',
  configs: {},
  custom_values: {},
})

const searchKeys = [
  { value: 'unique_synchronisation_id', name: 'UI_SYNC_KEY' },
  { value: 'email', name: 'UI_EMAIL' },
  { value: 'registration_number', name: 'UI_EMPLOYEE_NUMBER' },
]
/** Each level's number, with its name where it has one. */
const getLevelIndexes = (levelConfigs: LevelConfig[]) =>
  Array.from({ length: 40 }, (_, position) => {
    // Positions start at 0 and levels at 1, so the choices run from '1' to '40'. A level 3 named
    // "Site" reads "3 – Site", and one without a name just "3".
    const value = `${position + 1}`
    const level = levelConfigs.find(({ index }) => String(index) === value)
    return { value, name: level?.name ? `${value} – ${level.name}` : value }
  })
const none = { emptyText: '–' }

export const getKeyHint = () => t('UI_NEEDS_COLUMN_TO_IMPORT', { column: t('UI_SYNCHRONISATION_COLUMN') })

/** They have long words, and leave each date beside its format. */
const isWide = (name: string) => ['key', 'password'].includes(name)
/**
 * Splits the form in two: everything up to the last column goes under the columns, whatever
 * follows it under the options. Without any column this is -1, which leaves the first group empty
 * and puts all in the second.
 */
const lastColumn = mappedFields.findLastIndex(({ kind }) => kind === 'column')
/**
 * A switch becomes a tick box and a format a short text. Anything else becomes two fields: the
 * choice of a column, and a text for a value that applies without one.
 */
const toFields = (mapped: typeof mappedFields) =>
  mapped.flatMap(({ name, label, kind }): FormField<EmployeeImportConfig>[] => {
    if (kind === 'switch') return [tick(`configs.${name}`, label)]
    if (kind === 'format') return [text(`configs.${name}`, label, { isHalf: true })]
    // Reads the configuration being edited, so the text for the forced value appears as soon as
    // that entry is chosen in the select before it.
    const isForced = (config: EmployeeImportConfig) => getMapping(config)[name] === forcedValue.value
    return [
      select(`configs.${name}`, label, [...columns, ...translated([forcedValue])], {
        props: none,
        isHalf: !isWide(name),
        ...(name === 'key' && { hint: getKeyHint() }),
      }),
      text(`custom_values.${name}`, punctuate(t(forcedValue.name), ':', t(label)), {
        isHalf: true,
        isShown: isForced,
        props: { placeholder: t(forcedValue.name) },
      }),
    ]
  })

/**
 * The level configurations only serve to name the level numbers; without them the choices are bare
 * numbers.
 */
export const getConfigFields = (levelConfigs: LevelConfig[] = []): FormField<EmployeeImportConfig>[] => [
  text('name', 'UI_NAME_IMPORT', {
    required: 'UI_ENTER_NAME',
  }),
  text('type', 'UI_TYPE_POPULATION_LEAVE_EMPTY_MAIN'),
  text('connexion_type', 'UI_TYPE_SIGN_EMAIL_ONLY_MATRICULE'),
  text('label_connexion_button', 'UI_TEXT_SIGN_BUTTON'),
  select('configs.search_field', 'UI_SEARCH_KEY', translated(searchKeys), { props: none }),
  group('UI_COLUMNS', toFields(mappedFields.slice(0, lastColumn + 1))),
  group('UI_OPTIONS', toFields(mappedFields.slice(lastColumn + 1))),
  list(
    'configs.levels',
    'UI_LEVELS',
    [
      select('levelIndex', 'UI_LEVEL_INDEX', getLevelIndexes(levelConfigs), { isHalf: true }),
      select('column', 'UI_COLUMN', columns, { isHalf: true, props: none }),
    ],
    { props: { blank: () => ({ levelIndex: null, column: null }), addLabel: 'UI_ADD_LEVEL' } },
  ),
  list(
    'configs.additional_levels',
    'UI_CUSTOM_LEVELS',
    [
      text('name', 'UI_NAME_CUSTOM_LEVEL', { isHalf: true }),
      number('index', 'UI_INDEX_CUSTOM_LEVEL', { isHalf: true, props: { min: 0 } }),
    ],
    { props: { blank: () => ({ name: null, index: null }), addLabel: 'UI_ADD_CUSTOM_LEVEL' } },
  ),
]
