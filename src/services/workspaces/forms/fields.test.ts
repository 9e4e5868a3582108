/*
 * Checks how the fields of a form depend on each other, and what happens to conditions, defaults
 * and noted names while values are renamed, added or removed. Most cases build a few fields with
 * `field` and `on`, change the source as the editor would, and compare what the dependants hold.
 * The last two read stored fields through `formInputShape` instead.
 */
import { expect, it } from 'vitest'
import {
  copyField,
  followNames,
  getAccepted,
  getConditionalFields,
  isBeforeItsSource,
  isDuplicateField,
  lacksValue,
  removeField,
  settleConditions,
} from './fields'
import type { EditedField } from './records'
import { formInputShape } from '@/services/workspaces/records'

const field = (id: number | undefined, type: EditedField['type'], more: Partial<EditedField> = {}): EditedField => ({
  id,
  type,
  order: 0,
  label: `Champ ${id}`,
  ...more,
})
/**
 * The condition is a text with accepted values separated by "|", as in "Eau|Gaz".
 */
const on = (id: number, value_condition = 'a') => ({ has_condition: true, input_condition: { id }, value_condition })
const idsOf = (fields: EditedField[]) => fields.map(({ id }) => id)

it('lets a field depend on stored fields with values before it, and never in a circle', () => {
  // Field 1 waits for field 4, which comes later, and field 2 for field 1. So 2 depends on 4 by
  // way of 1.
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
  // The select without an id isn't saved yet, and a text offers no choice, so both are missing
  // here.
  expect(idsOf(getConditionalFields(fields, 5))).toEqual([1, 2, 4])
  // The first field has its source at index 4, after itself. Field 2 has its source before it, and
  // the others have none.
  expect(fields.map((_, index) => isBeforeItsSource(fields, index))).toEqual([true, false, false, false, false, false])
})

it('looks for duplicates in one field at most, and not in its copy', () => {
  // While the numeric field checks for duplicates, the select may not. The text never may, as its
  // type can't be compared.
  const fields = [field(1, 'numeric', { duplicate: true }), field(2, 'select'), field(3, 'text')]
  expect(fields.map((each) => isDuplicateField(fields, each))).toEqual([true, false, false])
  expect(copyField(fields[0])).toMatchObject({ label: 'Champ 1 (Copie)', duplicate: false })
  const copyLabel = (type: EditedField['type'], label: string) => copyField(field(4, type, { label })).label
  // The addition goes before the closing tags, so it stays within the bold text.
  expect(copyLabel('title', '<p>Et <b>ensuite</b></p>')).toBe('<p>Et <b>ensuite (Copie)</b></p>')
  expect(copyLabel('image', '/plan.png')).toBe('/plan.png')
  fields[0].duplicate = false
  // With no field checking, each one of a comparable type may start.
  expect(fields.map((each) => isDuplicateField(fields, each))).toEqual([true, true, false])
})

it('keeps conditions true to the values and fields on which they depend', () => {
  // One value begins with the other, so a comparison by parts of the text would mix them up.
  const source = field(1, 'radio', { values: ['Lot', 'Lot-et-Garonne', 'Gers'] })
  const fields = [source, field(2, 'text', on(1, 'Lot-et-Garonne|Gers')), field(3, 'text', on(9, 'Lot'))]
  // Called once before the first letter: each step starts again from the values of this moment. If
  // it started from the step before, the empty name would have dropped the value from the
  // condition for good.
  const write = followNames(fields, source)
  // On its way to its new name, the second value is for a moment the same as the first, and then empty.
  for (const name of ['Lot', '', 'Landes']) write((source.values = ['Lot', name, 'Gers']))
  // Field 3 depends on a field 9 that isn't in the form, so the new names pass it by.
  expect(fields.map(({ value_condition }) => value_condition)).toEqual([undefined, 'Landes|Gers', 'Lot'])

  source.values = ['Lot', 'Landes']
  // "Gers" is still in the condition, but is no longer offered.
  expect(getAccepted(fields, fields[1])).toEqual(['Landes'])
  source.values = ['Lot']
  // Field 3 lacks nothing, because without a source there is nothing to compare its condition
  // with.
  expect(fields.map((each) => lacksValue(fields, each))).toEqual([false, true, false])
  source.level_config = { id: 4 }
  source.values = []
  expect(getAccepted(fields, fields[1])).toEqual(['Landes', 'Gers']) // only the server knows the values
  // Field 2 keeps `has_condition` but loses its source and its values; field 3 waits for another
  // field and stays as it is.
  const rest = removeField(fields, source)
  expect(rest).toMatchObject([
    { id: 2, has_condition: true, input_condition: null, value_condition: null },
    { id: 3, input_condition: { id: 9 } },
  ])
})

/** What is written in the editor, step by step. The field "Détail" shows for "Eau" and "Gaz", and "Eau" is the default. */
it.each<[string, steps: string[][], condition: string, renamed: Record<string, string> | undefined]>([
  ['renamed', [['Eau', 'Gaz', 'Fuite']], 'Eau|Gaz', { Toit: 'Fuite' }],
  [
    'renamed, emptied first',
    [
      ['', 'Gaz', 'Toit'],
      ['Eaux', 'Gaz', 'Toit'],
    ],
    'Eaux|Gaz',
    { Eau: 'Eaux' },
  ],
  [
    'renamed twice, with one added between',
    [
      ['Eaux', 'Gaz', 'Toit'],
      ['Eaux', 'Gaz', 'Toit', ''],
      ['Ea', 'Gaz', 'Toit', ''],
    ],
    'Ea|Gaz',
    { Eau: 'Ea' },
  ],
  [
    'renamed and named as before',
    [
      ['Eaux', 'Gaz', 'Toit'],
      ['Eau', 'Gaz', 'Toit'],
    ],
    'Eau|Gaz',
    undefined,
  ],
  [
    'deleted, and another added',
    [
      ['Gaz', 'Toit'],
      ['Gaz', 'Toit', ''],
      ['Gaz', 'Toit', 'Tout nouveau'],
    ],
    'Eau|Gaz',
    undefined,
  ],
  [
    'reordered by writing them anew',
    [
      ['Toit', 'Gaz', 'Toit'],
      ['Toit', 'Gaz', 'Eau'],
    ],
    'Eau|Gaz',
    undefined,
  ],
])('a value is %s', (_what, steps, condition, renamed) => {
  const source = field(1, 'radio', { values: ['Eau', 'Gaz', 'Toit'], default: 'Eau' })
  const detail = field(2, 'text', on(1, 'Eau|Gaz'))
  let write = followNames([source, detail], source)
  for (const values of steps) {
    // Has to be worked out before the new values are set, as it compares them with the previous
    // ones.
    const isCounted = values.length === source.values!.length
    source.values = values
    // The same number of lines means writing within them. Another number means that one was added
    // or deleted, so positions no longer match and `followNames` starts anew, from the values just
    // set and the names noted so far.
    if (isCounted) write(values)
    else write = followNames([source, detail], source)
  }
  // Here it must change nothing: the conditions already hold the new names, and a deleted "Eau"
  // has no new name to take.
  settleConditions([source, detail])
  expect([detail.value_condition, source.renamed]).toEqual([condition, renamed])
  // "Eau" comes first in the condition and is the default, so both must end with the same name.
  expect(source.default).toBe(condition.split('|')[0])
})

it.each([[true], [['true']], [null]])(
  'a field for files that holds %j in place of its types takes any',
  (extensions) => {
    expect(formInputShape.read({ id: 1, extensions })).toEqual({ id: 1, extensions: [] })
  },
)

it('a line that nobody has filled in is no choice', () => {
  expect(formInputShape.read({ id: 1, values: ['Toit', ' ', null, 'Mur', ''] })).toEqual({
    id: 1,
    values: ['Toit', 'Mur'],
  })
})
