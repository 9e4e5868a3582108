/*
 * Checks how chosen filter options are written to the address and read back, and which fields are
 * offered as choices come and go. `choose` builds a selection by toggling options one after
 * another, as a reader would, and `ids` shows which fields that selection offers.
 */
import { expect, test } from 'vitest'
import type { WorkspaceFormInput } from '@/services/workspaces/records'
import { toggleOption } from './choice'
import { getFilterInputs, getFormFilters, readSelection, type Selection } from './filters'

const input = (id: number, condition?: [id: number, value: string], more = {}) =>
  ({
    id,
    order: id,
    type: 'select',
    label: `${id}`,
    input_condition: condition && { id: condition[0] },
    value_condition: condition?.[1],
    ...more,
  }) as WorkspaceFormInput
/**
 * Field 2 waits for A or B in field 1, and field 3 for x in field 2, so the three form a chain.
 * Field 4 is hidden; 1 and 5 depend on nothing.
 */
const inputs = [input(1), input(2, [1, 'A|B']), input(3, [2, 'x']), input(4, undefined, { hidden: true }), input(5)]
const ids = (selection: Selection, seesHidden = false) =>
  getFilterInputs(inputs, selection, seesHidden).map(({ id }) => id)
const choose = (...choices: [id: number, option: string][]) =>
  choices.reduce((selection, [id, option]) => toggleOption(inputs, selection, id, option), new Map() as Selection)

test('a chosen text comes back from the address as it was, and one that cannot be read stands for none', () => {
  const selection = new Map([
    ['Éclairage & co, n°1 + #2 %', 5],
    ['日本', 1],
  ])
  expect(readSelection(getFormFilters(selection))).toEqual(selection)
  // `decodeURIComponent` throws on "%%%", and the two readable entries are dropped with it.
  expect(readSelection([...getFormFilters(selection), '7,%%%']).size).toBe(0)
})

test('fields that depend on an option come with it, and go with the last one that wakes them', () => {
  expect([ids(new Map()), ids(new Map(), true)]).toEqual([
    [1, 5],
    [1, 4, 5],
  ])
  const all = choose([1, 'A'], [1, 'B'], [2, 'x'], [3, 'y'])
  expect(ids(all)).toEqual([1, 2, 3, 5])
  const withoutA = toggleOption(inputs, all, 1, 'A')
  // B still matches "A|B", so field 2 and everything behind it stay. Without B, x goes, and then
  // y, which needed x.
  expect([...withoutA.keys()]).toEqual(['B', 'x', 'y'])
  expect([...toggleOption(inputs, withoutA, 1, 'B')]).toEqual([])
})

test('what is chosen in a field that does not apply yet stays, and goes with the option that woke it', () => {
  const early = choose([2, 'x'], [1, 'A'])
  expect([...early.keys()]).toEqual(['x', 'A'])
  expect([...toggleOption(inputs, early, 1, 'A')]).toEqual([])
})

test('an option belongs to the field where it was chosen last', () => {
  // The selection is keyed by the option's text, so the same text in two fields has room for one
  // id only.
  expect([...choose([1, 'A'], [5, 'A'])]).toEqual([['A', 5]])
})
