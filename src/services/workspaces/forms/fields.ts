import type { EditedField } from './records'
import { WorkspaceForms } from './workspaceForms'

/** The rules between the fields of a form. */

const isSame = (one: EditedField, other?: { id?: number } | null) =>
  one.id != null && other?.id != null && Number(one.id) === Number(other.id)

export const findSource = (fields: EditedField[], { input_condition }: EditedField) =>
  fields.find((field) => isSame(field, input_condition))

/** Whether a field depends on the other one, directly or through other fields. */
function dependsOn(fields: EditedField[], field: EditedField, other: EditedField): boolean {
  const source = findSource(fields, field)
  if (!source) return false
  const rest = fields.filter((each) => each !== field) // so that this ends even if stored conditions form a circle
  return source === other || dependsOn(rest, source, other)
}

/** The fields on which this one can depend: saved fields before it that offer a choice. */
export function getConditionalFields(fields: EditedField[], index: number) {
  return fields
    .slice(0, index)
    .filter(
      (field) =>
        field.id &&
        WorkspaceForms.getFieldKeyByType('allowCondition', field.type) &&
        !dependsOn(fields, field, fields[index]),
    )
}

/** Whether a field depends on one that comes later in the form. */
export function isBeforeItsSource(fields: EditedField[], index: number) {
  const source = findSource(fields, fields[index])
  return Boolean(source) && fields.indexOf(source!) > index
}

const readCondition = ({ value_condition: values }: EditedField) => (values ? values.split('|') : [])

/** The answers with which a field shows, as far as the field on which it depends still offers them. */
export function getAccepted(fields: EditedField[], field: EditedField) {
  const { values, level_config } = findSource(fields, field) ?? {}
  // The values of a level may be known to the server only.
  const isOffered = (value: string) => values?.includes(value) || (level_config?.id && !values?.length)
  return readCondition(field).filter(isOffered)
}

export const setAccepted = (field: EditedField, values: string[]) =>
  (field.value_condition = [...new Set(values)].filter(Boolean).join('|') || null)

/** Whether a field would never show, because the answers with which it did are gone. */
export const lacksValue = (fields: EditedField[], field: EditedField) =>
  Boolean(findSource(fields, field)) && !getAccepted(fields, field).length

const comparable = ['select', 'collection', 'numeric']

/** Only one field of a form can check for duplicates. */
export const isDuplicateField = (fields: EditedField[], field: EditedField) =>
  comparable.includes(field.type) && (Boolean(field.duplicate) || !fields.some(({ duplicate }) => duplicate))

export function removeField(fields: EditedField[], field: EditedField) {
  for (const each of fields)
    if (isSame(field, each.input_condition)) Object.assign(each, { input_condition: null, value_condition: null })
  return fields.filter((each) => each !== field)
}

export function copyField(field: EditedField): EditedField {
  const { id: _id, value: _value, renamed: _renamed, ...copy } = { ...field, duplicate: false }
  if (field.type === 'image') return copy // its label is the picture's address
  // The label of a title ends with its markup.
  const name = (label?: string) => (label ?? '').replace(/(<\/\w{1,10}>){0,9}$/, ' (Copie)$&')
  return { ...copy, label: name(field.label), label_render: name(field.label_render) }
}

export function renumber(fields: EditedField[]) {
  fields.forEach((field, index) => (field.order = index + 1))
  return fields
}

/** Before a form is saved: conditions that others have set meanwhile take the new names, too. */
export function settleConditions(fields: EditedField[]) {
  for (const field of fields.filter(({ input_condition }) => input_condition)) {
    const source = findSource(fields, field)
    const getName = (value: string) => (source?.values?.includes(value) ? value : (source?.renamed?.[value] ?? value))
    setAccepted(field, source ? readCondition(field).map(getName) : [])
    if (!source) field.input_condition = null // somebody has deleted it
  }
}

/**
 * Call it before somebody writes values anew. It returns a function that takes them with each letter: the conditions on
 * them and the default follow, and the field notes their new names. A value that is still offered keeps what waits for it.
 */
export function followNames(fields: EditedField[], source: EditedField) {
  const before = [...(source.values ?? [])]
  const { default: preset, renamed = {} } = source
  const written = Object.values(renamed)
  /** Each value with its first name, which the server knows unless the value is new. */
  const named = [
    ...Object.entries(renamed).filter(([, name]) => before.includes(name)),
    ...before.filter((name) => name && !written.includes(name)).map((name) => [name, name]),
  ]
  const dependants = fields
    .filter((field) => isSame(source, field.input_condition))
    .map((field) => ({ field, accepted: readCondition(field) }))
  return (values: string[]) => {
    const getName = (value: string) => (values.includes(value) ? value : (values[before.indexOf(value)] ?? value))
    for (const { field, accepted } of dependants) setAccepted(field, accepted.map(getName))
    if (typeof preset === 'string') source.default = getName(preset)
    const names = named.map(([old, name]) => [old, getName(name)]).filter(([old, name]) => name && name !== old)
    source.renamed = names.length ? Object.fromEntries(names) : undefined
  }
}
