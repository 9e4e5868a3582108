import { expect, it } from 'vitest'
import {
  copyField,
  getConditionalFields,
  isBeforeItsSource,
  isDuplicateField,
  keepOrder,
  removeField,
  renameValues,
} from './fields'
import type { EditedField } from './records'

const field = (id: number | undefined, type: EditedField['type'], more: Partial<EditedField> = {}): EditedField => ({
  ...{ id, type, order: 0, label: `Champ ${id}` },
  ...more,
})
const on = (id: number, value_condition = 'a') => ({ has_condition: true, input_condition: { id }, value_condition })
const idsOf = (fields: EditedField[]) => fields.map(({ id }) => id)

it('lets a field depend on stored fields with values before it, and never in a circle', () => {
  const fields = [
    field(1, 'select', on(4)),
    field(2, 'radio', on(1)),
    field(undefined, 'select'),
    field(3, 'text'),
    field(4, 'collection'),
    field(5, 'date'),
  ]
  expect(idsOf(getConditionalFields(fields, 0))).toEqual([])
  expect(idsOf(getConditionalFields(fields, 4))).toEqual([]) // both depend on it
  expect(idsOf(getConditionalFields(fields, 5))).toEqual([1, 2, 4])
  expect(fields.map((_, index) => isBeforeItsSource(fields, index))).toEqual([true, false, false, false, false, false])
})

it('looks for duplicates in one field at most, and not in its copy', () => {
  const fields = [field(1, 'numeric', { duplicate: true }), field(2, 'select'), field(3, 'text')]
  expect(fields.map((each) => isDuplicateField(fields, each))).toEqual([true, false, false])
  expect(copyField(fields[0])).toMatchObject({ label: 'Champ 1 (Copie)', duplicate: false })
  fields[0].duplicate = false
  expect(fields.map((each) => isDuplicateField(fields, each))).toEqual([true, true, false])
})

it('keeps conditions true to the values and fields on which they depend', () => {
  const source = field(1, 'radio', { values: ['Haute', 'Basse'] })
  const fields = [source, field(2, 'text', on(1, 'Haut|Basse')), field(3, 'text', on(9, 'Haut'))]
  renameValues(fields, source, ['Haut', 'Basse'])
  expect(fields.map(({ value_condition }) => value_condition)).toEqual([undefined, 'Haute|Basse', 'Haut'])
  const rest = removeField(fields, source)
  expect(rest).toMatchObject([
    { id: 2, has_condition: true, input_condition: null, value_condition: null },
    { id: 3, input_condition: { id: 9 } },
  ])
})

it('puts what others have added behind the field that it follows', () => {
  const [one, two, three, theirs] = [1, 2, 3, 4].map((id) => field(id, 'text'))
  const fresh = field(undefined, 'text')
  expect(idsOf(keepOrder([one, theirs, two, three, fresh], [fresh, three, one, two]))).toEqual([undefined, 3, 1, 4, 2])
})
