/*
 * Runs the row functions over one small tree of named units, where the names serve as keys. `draw`
 * turns a set of open keys into rows, and the key tests look up their start and target in these by
 * name.
 */
import { expect, test } from 'vitest'
import { findWay, getRows, moveRow, type TreeShape } from './treeRows'

interface Unit {
  name: string
  inner?: Unit[]
}
const shape: TreeShape<Unit> = {
  keyOf: ({ name }) => name,
  textOf: ({ name }) => name,
  childrenOf: ({ inner }) => inner ?? [],
}
const units: Unit[] = [
  { name: 'Nord', inner: [{ name: 'Lille', inner: [{ name: 'Caisse' }, { name: 'Été' }] }, { name: 'Amiens' }] },
  { name: 'Sud', inner: [{ name: 'Caisse sud' }] },
]
const draw = (...opened: string[]) => getRows(units, shape, new Set(opened))
const names = (rows: { level: number; key: string }[]) => rows.map(({ level, key }) => `${level} ${key}`)

test('shows what is open', () => {
  expect(names(draw())).toEqual(['1 Nord', '1 Sud'])
  expect(names(draw('Nord'))).toEqual(['1 Nord', '2 Lille', '2 Amiens', '1 Sud'])
  // A key is added once its children have been visited, so the nearest parent comes first, and the
  // wanted unit itself is left out.
  expect(findWay(units, shape, ({ name }) => name === 'Caisse')).toEqual(['Lille', 'Nord'])
})

test('the arrow keys go from row to row, inwards and back', () => {
  const rows = draw('Nord', 'Lille')
  const go = (key: string, from: string) => {
    const target = moveRow(
      key,
      rows.findIndex((row) => row.key === from),
      rows,
    )
    return target === null ? null : rows[target].key
  }
  expect([go('ArrowRight', 'Nord'), go('ArrowLeft', 'Amiens'), go('ArrowLeft', 'Été')]).toEqual([
    'Lille',
    'Nord',
    'Lille',
  ])
  // Sud is row 5 of 0 to 5: down asks for 6 and is held at 5, page up asks for -5 and is held at
  // 0.
  expect([go('ArrowDown', 'Sud'), go('PageUp', 'Sud'), go('a', 'Sud')]).toEqual(['Sud', 'Nord', null])
})
