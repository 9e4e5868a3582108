/*
 * Checks the helpers behind a table of posts: how chosen filters become one text and are read
 * back, which filters and columns show, and how rows sort and sum up. The filter tests share
 * `settings`, in which inputs 2 and 5 depend on the answer to input 1. `fill` puts values into the
 * fields that `createFields` makes, and `write` turns them into text.
 */
import { expect, test } from 'vitest'
import type { WorkspaceFormInput } from '@/services/workspaces/records'
import {
  buildFiltersString,
  clearDependants,
  createFields,
  getShownColumns,
  getShownFilters,
  readFilters,
  toExportText,
} from './filters'
import { sortRows, summarize } from './rows'

const input = (id: number, type: string, more = {}) =>
  ({ id, order: id, type, label: '', ...more }) as WorkspaceFormInput
const settings = {
  table_configs: [
    'author',
    'created_at',
    'status',
    'input:1',
    'input:2',
    'input:3',
    'input:4',
    'input:5',
    'comments',
  ].map((type) => ({ type, name: type })),
  workspace_form: {
    id: 1,
    workspace_form_inputs: [
      input(1, 'select', { values: ['Oui', 'Non & non'] }),
      input(2, 'radio', { input_condition: { id: 1 }, value_condition: 'Oui|Peut-être' }),
      input(3, 'numeric'),
      input(4, 'text'),
      input(5, 'numeric', { input_condition: { id: 1 }, value_condition: 'Oui' }),
    ],
  },
  post_status: [],
}
/**
 * A type without values keeps what `createFields` gave it, since `Object.assign` skips undefined.
 */
const fill = (values: Record<string, object>) => {
  const fields = createFields(settings, [])
  for (const field of fields) Object.assign(field, values[field.type])
  return fields
}
const write = (values: Record<string, object>) => buildFiltersString(fill(values), settings)

// The text follows the order of the fields, so the author comes first although the date is given
// first. A custom period runs to the last second of its end day.
test('what is chosen becomes one text, which every address carries unharmed', () => {
  expect(
    write({ created_at: { value: 'custom', start: '2024-03-01', end: '2024-03-31' }, author: { person: { id: 57 } } }),
  ).toBe('author=57;created_at=custom=2024-03-01%2000:00:00,2024-03-31%2023:59:59')
  const text = write({ 'input:1': { value: 'Été & #1 + 100 %' } })
  expect(readFilters(text)).toEqual(new Map([['input:1', 'Été & #1 + 100 %']]))
  // Unescaped, `&` would end the parameter, `#` would start the fragment and `+` would be read as
  // a space.
  expect(new URL(`http://a/?filters=${toExportText(text)}&token=1`).searchParams.get('filters')).toBe(
    'input:1=Été & #1 + 100 %',
  )
  // A broken percent sequence makes `decodeURIComponent` throw; here it has to end in no filters.
  expect(readFilters('%E0%A4%A')).toEqual(new Map())
})

// A minimum of 0 without a maximum sends nothing, while 3 with an open end does. Switched off, a
// range isn't sent whatever it holds.
test.each([
  [{ toggle: true, min: 0, max: 5 }, '{"min":0,"max":5}'],
  [{ toggle: true, min: 3, max: null }, '{"min":3,"max":null}'],
  [{ toggle: true, min: 0 }, undefined],
  [{ toggle: false, min: 3 }, undefined],
])('a range of %j is sent as %s', (range, expected) => {
  expect(readFilters(write({ 'input:3': range })).get('input:3')).toBe(expected)
})

test('a filter that depends on another comes with its option, a column goes without it', () => {
  const names = (fields: { type: string }[]) => fields.map(({ type }) => type)
  const always = ['author', 'created_at', 'status', 'input:1']
  expect(names(getShownFilters(settings, fill({})))).toEqual([...always, 'input:3'])
  const fields = fill({ 'input:1': { value: 'Oui' }, 'input:2': { value: 'x' }, 'input:5': { toggle: true, min: 5 } })
  expect(names(getShownFilters(settings, fields))).toEqual([...always, 'input:2', 'input:3', 'input:5'])
  clearDependants(
    fields.find(({ type }) => type === 'input:1')!,
    fields,
    settings,
  )
  expect(buildFiltersString(fields, settings)).toBe('input:1=Oui') // nothing that no longer shows
  expect(write({ 'input:2': { value: 'x' } })).toBe('')

  const columns = (applied: [string, string][]) => names(getShownColumns(settings, new Map(applied)))
  expect(columns([])).toContain('input:2')
  // Once input 1 is filtered to another option, no row left can have an answer to input 2.
  expect(columns([['input:1', 'Non & non']])).not.toContain('input:2')
})

test('rows sort by what their column shows, and sum up', () => {
  // As text, "10" would come before "9", and by character codes "É" after "Z". The empty value
  // sorts last, first when descending, and doesn't count in the average: 19 / 2 = 9.5.
  const rows = [
    { id: 1, 'input:3': 10, author: { id: 1, last_name: 'Éluard' } },
    { id: 2, 'input:3': '', author: { id: 2, last_name: 'Zola' } },
    { id: 3, 'input:3': '9', author: { id: 3, last_name: 'Dumas' } },
  ]
  const sort = (type: string, isDescending = false) => sortRows(rows, { type, isDescending }).map(({ id }) => id)
  expect([sort('input:3'), sort('input:3', true), sort('author'), sort('handled_by')]).toEqual([
    [3, 1, 2],
    [2, 1, 3],
    [3, 1, 2],
    [1, 2, 3],
  ])
  expect([summarize(rows, 'input:3'), summarize([], 'input:3')]).toEqual([
    { sum: 19, average: 9.5 },
    { sum: 0, average: 0 },
  ])
})
