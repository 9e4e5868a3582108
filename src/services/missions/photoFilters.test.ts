import { expect, test } from 'vitest'
import { findFilters, isLong, shorten } from './photoFilters'

const stores = ['Angers', 'Brest', 'Cholet', 'Dinan', 'Évreux', 'Fougères', 'Guérande'].map((name, value) => ({
  name,
  value,
}))
const names = (found: typeof stores) => found.map(({ name }) => name)

test('the chosen store is always there, before the others, of which five show at first', () => {
  expect(names(findFilters(stores, 0, 'evre'))).toEqual(['Angers', 'Évreux'])
  expect(names(shorten(stores, 6, false))).toEqual(['Guérande', 'Angers', 'Brest', 'Cholet', 'Dinan'])
  expect([shorten(stores, null, true).length, isLong(stores), isLong(stores.slice(2))]).toEqual([7, true, false])
})
