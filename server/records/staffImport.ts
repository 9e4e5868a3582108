import { isEmail } from '../../src/core/addresses'
import { columns } from '../../src/services/people/employees/mapping'
import type { EmployeeImportConfig, EmployeeMapping } from '../../src/services/people/employees/records'
import { simplify } from '../../src/core/simplify'
import { longestLine } from '../limits'
import { readDay, readSpreadsheet } from '../spreadsheets'

export type ImportConfig = EmployeeImportConfig & { id: number }

/** One line of a staff list. */
export interface ListedEmployee {
  /** The value that identifies the person: a key, an address or a staff number. */
  identity: string
  first_name: string
  last_name: string
  email: string
  registration_number: string
  unique_synchronisation_id: string
  phone_number: string
  birth_date: string
  in_date: string
  out_date: string
  lang: string
  password: string
  levels: { index: number; name: string }[]
}

interface LineFault {
  row: number
  message: string
}

/** The default columns: last name, first name, address and staff number. */
export const usualMapping: EmployeeMapping = {
  last_name: '0',
  first_name: '1',
  email: '2',
  registration_number: '3',
  key: '3',
  search_field: 'registration_number',
  ignore_first_row: true,
}

const forced = '52'
const identities = { unique_synchronisation_id: 'key', email: 'email', registration_number: 'registration_number' }
/** What tells people apart, with the column's name in the form of a configuration. */
const telling = {
  last_name: 'Nom',
  first_name: 'Prénom',
  email: 'Email',
  registration_number: 'Matricule',
  unique_synchronisation_id: 'Colonne de synchronisation',
}
type Telling = keyof typeof telling
const texts = ['first_name', 'last_name', 'email', 'registration_number', 'phone_number', 'lang', 'password'] as const
const dates = ['birth_date', 'in_date', 'out_date'] as const

/** What files call the columns with people's names, and those that stand there by mistake, in letters alone. */
const titles = new Set(
  `nom nomdefamille prenom prenoms name lastname surname familyname firstname givenname nachname familienname vorname
  apellido apellidos nombre cognome nome apelido achternaam naam voornaam matricule email mail`.split(/\s+/),
)
const isTitle = (cell: string) => titles.has(simplify(cell).replace(/[^a-z]/g, ''))

/** What shows that a file has other columns than the expected ones. */
function findWrongColumns(people: ListedEmployee[], mapping: EmployeeMapping) {
  const key = mapping.search_field || 'unique_synchronisation_id'
  const letterOf = (field: Telling) =>
    columns.find(({ value }) => value === String(mapping[field === 'unique_synchronisation_id' ? 'key' : field]))?.name
  const nameOf = (field: Telling) => [letterOf(field), `« ${telling[field]} »`].filter(Boolean).join(' ')
  const fields = (Object.keys(telling) as Telling[]).filter(
    (field) => field === key || field !== 'unique_synchronisation_id',
  )
  const differ = new Set(people.map(({ first_name, last_name }) => `${first_name} ${last_name}`)).size > 1
  const wrong = fields.flatMap((field) => {
    const values = new Set(people.map((employee) => employee[field]).filter(Boolean))
    const isNeeded = ['last_name', 'first_name', key].includes(field)
    if (isNeeded && !values.size) return `La colonne ${nameOf(field)} est vide.`
    if (!differ) return []
    if (field === key && values.size === 1) return `La colonne ${nameOf(field)} est la même pour tout le monde.`
    return field === 'email' && values.size && ![...values].some(isEmail)
      ? `La colonne ${nameOf(field)} ne contient aucune adresse.`
      : []
  })
  return wrong.length ? [`Colonnes attendues : ${fields.filter(letterOf).map(nameOf).join(', ')}.`, ...wrong] : []
}

/** Reads the people in a staff list, and lists the faults in its lines. */
export function readStaffList(
  content: Uint8Array,
  { configs, custom_values }: Pick<ImportConfig, 'configs' | 'custom_values'>,
) {
  const mapping: EmployeeMapping = Array.isArray(configs) ? {} : configs
  const values = Array.isArray(custom_values) ? {} : (custom_values ?? {})
  const rows = readSpreadsheet(content)
  const faults: LineFault[] = []
  const people: ListedEmployee[] = []
  const lines = new Map<string, number>()

  for (const [index, cells] of rows.entries()) {
    if ((mapping.ignore_first_row && !index) || !cells.some(Boolean)) continue
    const row = index + 1
    const fault = (message: string) => void faults.push({ row, message })
    const cell = (column: unknown) => {
      const text = (cells[Number(column)] ?? '').trim()
      return mapping.remove_double_quote ? text.replaceAll('"', '') : text
    }
    const read = (field: string) => {
      const column = mapping[field]
      if (column === undefined || column === null || column === '') return ''
      return String(column) === forced ? (values[field] ?? '') : cell(column)
    }
    const day = (field: string) => {
      const text = read(field)
      const found = text && readDay(text, (mapping[`${field}_format`] as string) || undefined)
      if (found === null) fault(`La date « ${text} » n’est pas dans la forme attendue.`)
      return found ?? ''
    }

    if (!index && isTitle(read('last_name')) && isTitle(read('first_name'))) {
      fault('Cette ligne contient les titres des colonnes. Cochez « Ignorer la première ligne » dans la configuration.')
      continue
    }

    const employee = {
      ...(Object.fromEntries(texts.map((field) => [field, read(field)])) as Record<(typeof texts)[number], string>),
      ...(Object.fromEntries(dates.map((field) => [field, day(field)])) as Record<(typeof dates)[number], string>),
      unique_synchronisation_id: read('key'),
      identity: simplify(read(identities[mapping.search_field || 'unique_synchronisation_id'])),
      levels: (mapping.levels ?? [])
        .map(({ levelIndex, column }) => ({ index: Number(levelIndex), name: column ? cell(column) : '' }))
        .filter(({ index, name }) => index > 0 && name),
    }
    if (!employee.last_name || !employee.first_name) fault('Il manque le nom ou le prénom.')
    if (cells.some(({ length }) => length > longestLine)) fault('Une cellule contient un texte trop long.')
    if (employee.email && !isEmail(employee.email)) fault(`L’adresse « ${employee.email} » n’est pas valable.`)
    if (!employee.identity) fault('Il manque la clé qui identifie la personne.')
    else if (lines.has(employee.identity))
      fault(`Cette personne figure déjà à la ligne ${lines.get(employee.identity)}.`)
    else lines.set(employee.identity, row)
    people.push(employee)
  }
  if (!people.length) return { people, faults: [{ row: 1, message: 'Le fichier ne contient personne.' }] }
  const wrong = findWrongColumns(people, mapping).map((message) => ({ row: 1, message }))
  return { people, faults: wrong.length ? wrong : faults }
}
