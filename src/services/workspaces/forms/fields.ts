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

export const getAccepted = ({ value_condition: values }: EditedField) => (values ? values.split('|') : [])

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
  const { id: _id, value: _value, ...copy } = field
  const name = (label?: string) => `${label ?? ''} (Copie)`
  return { ...copy, duplicate: false, label: name(field.label), label_render: name(field.label_render) }
}

export function renumber(fields: EditedField[]) {
  fields.forEach((field, index) => (field.order = index + 1))
  return fields
}

/** Updates the conditions that depend on a renamed value. */
export function renameValues(fields: EditedField[], source: EditedField, before: string[]) {
  const renamed = new Map(before.map((value, index) => [value, source.values?.[index] ?? value]))
  for (const field of fields)
    if (isSame(source, field.input_condition))
      field.value_condition = getAccepted(field)
        .map((value) => renamed.get(value) ?? value)
        .join('|')
}

/** Puts the fields in the person's order. Fields added by others stay after the field that they followed. */
export function keepOrder(joined: EditedField[], own: EditedField[]) {
  const find = (field: EditedField) => joined.find((each) => each === field || isSame(each, field))
  const ordered = own.flatMap((field) => find(field) ?? [])
  joined.forEach((field, index) => {
    if (!ordered.includes(field)) ordered.splice(ordered.indexOf(joined[index - 1]) + 1, 0, field)
  })
  return ordered
}
