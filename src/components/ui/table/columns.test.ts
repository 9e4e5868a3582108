/*
 * Checks how a cell is drawn from a column and a row, and how rows are sorted by a column's value.
 * Each case in the table lays a few settings over a column that reads `rate`, so that only those
 * settings differ.
 */
import { expect, it } from 'vitest'
import { drawCell, sortRows, type Column } from './columns'

// The expected figures are French, such as "0,25" for 0.25, so the language must stand before a
// cell is drawn.
document.documentElement.lang = 'fr'

it.each<[string, Partial<Column>, unknown]>([
  ['the value', {}, '40%'],
  ['a second field in parentheses', { toCell: 'count' }, '40% (3)'],
  [
    'a percentage, whatever the selector gives',
    { percentSuffix: true, selectorName: 'count', toCell: 'rate' },
    '3\u00a0%',
  ],
  ['a figure', { selector: () => 1234.5, isNumber: true }, '1\u202f234,5'],
  ['a figure that came as a text', { selector: () => '0.25', isNumber: true }, '0,25'],
  ['what is no figure as it is', { selector: () => 'N/A', isNumber: true }, 'N/A'],
  ['what the column draws itself', { cell: () => 'drawn' }, 'drawn'],
])('shows %s', (_, column, shown) => {
  const row = { rate: '40%', count: 3 }
  expect(drawCell({ name: 'Rate', selector: ({ rate }) => rate, ...column }, row)).toBe(shown)
})

it('sorts numbers inside texts by size, and leaves rows without a value at the end both ways', () => {
  const rows = ['9%', null, '100%', '45%'].map((rate) => ({ rate }))
  const columns: Column<(typeof rows)[number]>[] = [{ name: 'Rate', selector: ({ rate }) => rate }]
  const sort = (isDescending: boolean) => sortRows(rows, columns, { column: 0, isDescending }).map(({ rate }) => rate)
  expect(sort(false)).toEqual(['9%', '45%', '100%', null])
  // Turning the order round leaves null at the end, because the direction applies only between two
  // values that are there.
  expect(sort(true)).toEqual(['100%', '45%', '9%', null])
})
