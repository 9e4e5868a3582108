/*
 * Tries the photo filters on seven stores, two more than the short list holds.
 */
import { expect, test } from 'vitest'
import { findFilters, isLong, shorten } from './photoFilters'

const stores = ['Angers', 'Brest', 'Cholet', 'Dinan', 'Évreux', 'Fougères', 'Guérande'].map((name, value) => ({
  name,
  value,
}))
const names = (found: typeof stores) => found.map(({ name }) => name)

test('the first five stores show, and the chosen one wherever it stands', () => {
  // Angers doesn't match but is chosen: the value 0 counts as a choice. Évreux matches without its
  // accent and capital.
  expect(names(findFilters(stores, 0, 'evre'))).toEqual(['Angers', 'Évreux'])
  expect(names(shorten(stores, 6, false))).toEqual(['Angers', 'Brest', 'Cholet', 'Dinan', 'Évreux', 'Guérande'])
  expect(names(shorten(stores, 3, false))).toEqual(['Angers', 'Brest', 'Cholet', 'Dinan', 'Évreux'])
  // Without its first two, the list has exactly five stores, which isn't long yet.
  expect([shorten(stores, null, true).length, isLong(stores), isLong(stores.slice(2))]).toEqual([7, true, false])
})
