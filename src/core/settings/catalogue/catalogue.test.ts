/*
 * Guards the built catalogue as a whole: its totals, that each needed switch exists, and that an
 * edit doesn't reach the next catalogue. The totals are fixed numbers, so whoever adds or removes
 * a row has to change them here.
 */
import { expect, test } from 'vitest'
import { createCatalogue } from './catalogue'

const count = <Item>(items: Item[], has: (item: Item) => unknown) => items.filter(has).length

test('the catalogue holds every setting, in its group and of its kind', () => {
  const groups = createCatalogue()
  const settings = groups.flatMap((group) => group.settings)

  // In the order of `createCatalogue`: application, the features, the rules, personal. These add
  // up to 153, so the next check also proves that no name stands twice.
  expect(groups.map((group) => group.settings.length)).toEqual([86, 7, 7, 5, 2, 8, 7, 10, 1, 2, 1, 1, 8, 8])
  expect(new Set(settings.map(({ name }) => name)).size).toBe(153)
  const kinds = { undefined: 125, integer: 13, select: 5, long_text: 4, multi_select: 3, datetime: 2, text: 1 }
  for (const [kind, total] of Object.entries(kinds))
    expect(
      count(settings, ({ type }) => String(type) === kind),
      kind,
    ).toBe(total)
  // Counts the marks on the entries themselves: `createGroup` doesn't pass `allowEntities` of a
  // group down to them.
  expect(count(settings, (entry) => entry.allowEntities)).toBe(34)
  expect(count(settings, (entry) => entry.needed)).toBe(45)
  expect(count(settings, (entry) => entry.manageable)).toBe(6)
  expect(settings.filter((entry) => !entry.type && entry.value && !entry.manageableOnly && !entry.disabled)).toEqual([
    expect.objectContaining({ name: 'HAS_SEARCH_BY_ID' }),
  ])
})

test('every switch that an entry needs is in the catalogue', () => {
  const groups = createCatalogue()
  const names = groups.flatMap((group) => group.settings.map(({ name }) => name))
  // `flatMap` takes a single name as well as a list, and a group can need a switch too.
  const needed = groups.flatMap((group) => [group, ...group.settings]).flatMap((each) => each.needed ?? [])
  expect(needed.filter((name) => !names.includes(name))).toEqual([])
})

test('a screen that edits its catalogue leaves the next one as it was', () => {
  const create = () =>
    createCatalogue()
      .flatMap(({ settings }) => settings)
      .find(({ name }) => name === 'TRACK_HIDE_STATUS')!
  const edited = create()
  ;(edited.value as string[]).push('free')
  edited.choices!.push({ label: 'Libre', value: 'free' })
  expect(create()).toMatchObject({ value: [], choices: [] })
})
