import type { EmployeeImportConfig, EmployeeMapping } from './records'

const letters = [...'ABCDEFGHIJKLMNOPQRSTUVWXYZ']

/** The columns of a spreadsheet, from A to AZ. */
export const columns = [...letters, ...letters.map((letter) => `A${letter}`)].map((name, index) => ({
  name,
  value: String(index),
}))
/** Instead of a column: the same value for everybody in the file. */
export const forcedValue = { name: 'Valeur forcée', value: String(columns.length) }

type Kind = 'column' | 'format' | 'switch'

/** The fields that a staff list can contain, in the order of the form. */
export const mappedFields: { name: string; label: string; kind: Kind }[] = [
  { name: 'last_name', label: 'Nom', kind: 'column' },
  { name: 'first_name', label: 'Prénom', kind: 'column' },
  { name: 'email', label: 'Email', kind: 'column' },
  { name: 'registration_number', label: 'Matricule', kind: 'column' },
  { name: 'key', label: 'Colonne de synchonisation', kind: 'column' },
  { name: 'birth_date', label: 'Date de naissance', kind: 'column' },
  { name: 'birth_date_format', label: 'Format de la date de naissance', kind: 'format' },
  { name: 'out_date', label: 'Date de sortie', kind: 'column' },
  { name: 'out_date_format', label: 'Format de la date de sortie', kind: 'format' },
  { name: 'in_date', label: "Date d'entrée", kind: 'column' },
  { name: 'in_date_format', label: "Format de la date d'entrée", kind: 'format' },
  { name: 'phone_number', label: 'Numéro de téléphone', kind: 'column' },
  { name: 'lang', label: 'Langue', kind: 'column' },
  { name: 'password', label: "Mot de passe (si création automatique de l'utilisateur)", kind: 'column' },
  { name: 'ignore_first_row', label: 'Ignorer la première ligne', kind: 'switch' },
  { name: 'UTF8', label: 'Les données sont en UTF8', kind: 'switch' },
  { name: 'remove_double_quote', label: 'Supprimer les ""', kind: 'switch' },
  { name: 'create_user', label: "Créer automatiquement l'utilisateur", kind: 'switch' },
  { name: 'override_default_population', label: 'Surcharger la population de base (Élu)', kind: 'switch' },
  { name: 'update_password', label: 'Mettre à jour systématiquement les mots de passe', kind: 'switch' },
]

const isSet = (value: unknown) => value !== undefined && value !== null && value !== ''

export const getMapping = ({ configs }: EmployeeImportConfig): EmployeeMapping =>
  Array.isArray(configs) ? {} : (configs ?? {})
/** Whether the staff list contains this field. */
export const isMapped = (config: EmployeeImportConfig, field: string) => isSet(getMapping(config)[field])

const toText = (value: unknown) => (isSet(value) ? String(value) : null)

/** Converts a configuration for its form: columns become texts, and empty lists from the server become maps. */
export function toConfigForm(config: EmployeeImportConfig): EmployeeImportConfig {
  const mapping = getMapping(config)
  const chosen = mappedFields.filter(({ name, kind }) => kind === 'column' && name in mapping)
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
