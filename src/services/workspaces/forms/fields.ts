import type { EditedField } from './records'
import { WorkspaceForms } from './workspaceForms'

/** The rules between the fields of a form. */

const isSame = (one: EditedField, other?: { id?: number } | null) =>
  one.id != null && other?.id != null && Number(one.id) === Number(other.id)

export const findSource = (fields: EditedField[], { input_condition }: EditedField) =>
  fields.find((field) => isSame(field, input_condition))

/** Whether a field shows or not because of the other, directly or through fields between them. */
function dependsOn(fields: EditedField[], field: EditedField, other: EditedField): boolean {
  const source = findSource(fields, field)
  if (!source) return false
  const rest = fields.filter((each) => each !== field) // comes to an end where stored conditions form a circle
  return source === other || dependsOn(rest, source, other)
}

/** The fields on which one may depend: stored ones before it that offer values. */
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

/** It asks for an answer that comes later in the form. */
export function isBeforeItsSource(fields: EditedField[], index: number) {
  const source = findSource(fields, fields[index])
  return Boolean(source) && fields.indexOf(source!) > index
}

export const getAccepted = ({ value_condition: values }: EditedField) => (values ? values.split('|') : [])

const comparable = ['select', 'collection', 'numeric']

/** One field of a form at most looks for duplicates. */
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

/** Conditions that accept a value go on accepting it under its new name. */
export function renameValues(fields: EditedField[], source: EditedField, before: string[]) {
  const renamed = new Map(before.map((value, index) => [value, source.values?.[index] ?? value]))
  for (const field of fields)
    if (isSame(source, field.input_condition))
      field.value_condition = getAccepted(field)
        .map((value) => renamed.get(value) ?? value)
        .join('|')
}

/** Fields that others have added stay behind the one that they follow, and the rest in the order of the person. */
export function keepOrder(joined: EditedField[], own: EditedField[]) {
  const find = (field: EditedField) => joined.find((each) => each === field || isSame(each, field))
  const ordered = own.flatMap((field) => find(field) ?? [])
  joined.forEach((field, index) => {
    if (!ordered.includes(field)) ordered.splice(ordered.indexOf(joined[index - 1]) + 1, 0, field)
  })
  return ordered
}
