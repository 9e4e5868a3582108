import { toMoment } from '@/core/moments'
import { t } from '@/core/translations/translate'
import type { UserRef } from '@/core/user/records'
import type { Workspace, WorkspaceFormInput, WorkspaceTableColumn } from '@/services/workspaces/records'

/** A filter that the address holds, as the server understands it. */
export interface TableFilterEntry {
  key: string
  value?: string | number | Pick<UserRef, 'id' | 'name'> | null
  startDate?: string
  endDate?: string
  toggle?: boolean
  min?: number | null
  max?: number | null
}

/** A column with what somebody has chosen in it. */
export interface TableFilterField extends WorkspaceTableColumn {
  /** An option, a period's code, or "custom". */
  value: string | null
  person: UserRef | null
  start: string | null
  end: string | null
  /** The range is open. */
  toggle: boolean
  min?: number | null
  max?: number | null
}

type Settings = Pick<Workspace, 'table_configs' | 'workspace_form' | 'post_status'>

export const periods = ['today', 'yesterday', '7d', '15d', '1m', '3m', '6m', '12m', 'custom'] as const

const kindsOfFilter = {
  choice: ['status', 'select', 'radio', 'collection'],
  date: ['created_at', 'updated_at', 'date'],
  person: ['author', 'handled_by', 'recipients'],
  numeric: ['numeric'],
}
type FilterKind = keyof typeof kindsOfFilter

/** What every post has, whatever its form. */
export const fixedColumns: WorkspaceTableColumn[] = [
  { type: 'author', name: 'Auteur' },
  { type: 'created_at', name: 'Date de création' },
  { type: 'updated_at', name: 'Date de mise à jour' },
  { type: 'comments', name: 'Commentaires' },
  { type: 'likes', name: 'Likes' },
  { type: 'views', name: 'Nombre de vues' },
  { type: 'status', name: 'Statuts' },
  { type: 'handled_by', name: 'Pris en charge par' },
]

const getInputs = ({ workspace_form }: Settings) => workspace_form?.workspace_form_inputs ?? []

export const findInput = (type: string, inputs: WorkspaceFormInput[]) => inputs.find(({ id }) => type === `input:${id}`)

/** The type of a column's field, or the column's own for what every post has. */
export const getKind = ({ type }: WorkspaceTableColumn, settings: Settings) =>
  /^input:\d+/.test(type) ? findInput(type, getInputs(settings))?.type : type

export function getFilterKind(column: WorkspaceTableColumn, settings: Settings) {
  const kind = getKind(column, settings)
  return (Object.keys(kindsOfFilter) as FilterKind[]).find((each) => kindsOfFilter[each].includes(kind ?? ''))
}

const isPerson = (value: unknown): value is UserRef => typeof value === 'object' && value !== null

/** The columns, and what else an address narrows the table by: whoever sees that can take it back. */
function getFilterColumns({ table_configs }: Settings, entries: TableFilterEntry[]) {
  const columns = table_configs ?? []
  const others = fixedColumns.filter(
    ({ type }) => entries.some(({ key }) => key === type) && !columns.some((column) => column.type === type),
  )
  return [...columns, ...others.map(({ type, name }) => ({ type, name: t(name) }))]
}

export function createFields(settings: Settings, entries: TableFilterEntry[]): TableFilterField[] {
  return getFilterColumns(settings, entries).map((column) => {
    const { value, startDate, endDate, toggle, min, max } = entries.find(({ key }) => key === column.type) ?? {}
    return {
      ...column,
      value: value == null || isPerson(value) ? null : `${value}`,
      person: isPerson(value) ? value : null,
      start: startDate ?? null,
      end: endDate ?? null,
      toggle: Boolean(toggle),
      min,
      max,
    }
  })
}

/** Whether a field applies: the one on which it depends holds one of its options, and applies itself. */
function isFulfilled(
  type: string,
  inputs: WorkspaceFormInput[],
  read: (type: string) => string | null | undefined,
  byDefault: boolean,
): boolean {
  const input = findInput(type, inputs)
  if (!input?.input_condition) return true
  // Without the field itself: two that depend on each other would never come to an end.
  const others = inputs.filter(({ id }) => id !== input.id)
  const controller = `input:${input.input_condition.id}`
  const value = findInput(controller, others) ? read(controller) : undefined
  if (!value) return byDefault
  return (input.value_condition ?? '').split('|').includes(value) && isFulfilled(controller, others, read, byDefault)
}

/** The filters on offer; those that depend on another come with its option. People can always be looked for. */
export function getShownFilters(settings: Settings, fields: TableFilterField[]) {
  const read = (type: string) => fields.find((each) => each.type === type)?.value
  return fields.filter((field) => {
    const kind = getFilterKind(field, settings)
    return kind && (kind === 'person' || isFulfilled(field.type, getInputs(settings), read, false))
  })
}

/** A column that depends on another hides only when the filters leave nothing in it. */
export function getShownColumns(settings: Settings, applied: Map<string, string | null>) {
  const columns = settings.table_configs ?? []
  const read = (type: string) => (columns.some((each) => each.type === type) ? applied.get(type) : undefined)
  return columns.filter(({ type }) => isFulfilled(type, getInputs(settings), read, true))
}

/** What depends directly on a changed field is asked anew. */
export function clearDependants({ type }: TableFilterField, fields: TableFilterField[], settings: Settings) {
  const changed = findInput(type, getInputs(settings))
  for (const field of changed ? fields : [])
    if (findInput(field.type, getInputs(settings))?.input_condition?.id === changed!.id)
      Object.assign(field, { value: null, toggle: false })
}

const toDay = (date: string | null, time: string) => (date ? `${toMoment(date).format('YYYY-MM-DD')} ${time}` : '')

function writeField(field: TableFilterField, settings: Settings) {
  const { type, value, person, start, end, toggle, min, max } = field
  const kind = getFilterKind(field, settings)
  if (kind === 'numeric') return toggle && (min || max) ? `${type}=${JSON.stringify({ min, max })}` : ''
  if (kind === 'person') return person ? `${type}=${person.id}` : ''
  if (!kind || !value) return ''
  if (value !== 'custom' || kind !== 'date') return `${type}=${value}`
  const period = [toDay(start, '00:00:00'), toDay(end, '23:59:59')]
  return period.some(Boolean) ? `${type}=custom=${period.join(',')}` : ''
}

/** What the address, the requests and the export carry: nothing that is out of sight. */
export const buildFiltersString = (fields: TableFilterField[], settings: Settings) =>
  encodeURI(
    getShownFilters(settings, fields)
      .map((field) => writeField(field, settings))
      .filter(Boolean)
      .join(';')
      .toWellFormed(),
  )

/** The applied values by their column; null for an address that holds none. */
export function readFilters(text?: string | null) {
  try {
    const items = decodeURIComponent(text ?? '').split(';')
    return new Map(items.filter(Boolean).map((item) => [item.split('=')[0], item.split('=')[1] ?? null]))
  } catch {
    return new Map<string, string | null>()
  }
}

/** In an address these would end the filters, or part them. */
export const toExportText = (filters: string) =>
  filters.replaceAll('#', '%23').replaceAll('&', '%26').replaceAll('+', '%2B')
