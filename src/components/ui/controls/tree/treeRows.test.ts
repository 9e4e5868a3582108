import { expect, test } from 'vitest'
import { findMatches, findWay, getRows, moveRow, type TreeShape } from './treeRows'

interface Unit {
  name: string
  inner?: Unit[]
}
const shape: TreeShape<Unit> = {
  keyOf: ({ name }) => name,
  textOf: ({ name }) => name,
  childrenOf: ({ inner }) => inner,
  hasChildren: ({ inner }) => Boolean(inner?.length),
}
const units: Unit[] = [
  { name: 'Nord', inner: [{ name: 'Lille', inner: [{ name: 'Caisse' }, { name: 'Été' }] }, { name: 'Amiens' }] },
  { name: 'Sud', inner: [{ name: 'Caisse sud' }] },
]
const draw = (opened: string[] = [], text = '') => {
  const matches = text ? findMatches(units, shape, text) : undefined
  const isOpened = (key: string, opensByItself: boolean) => opened.includes(key) !== opensByItself
  return getRows(units, shape, isOpened, matches)
}
const names = (rows: { level: number; key: string }[]) => rows.map(({ level, key }) => `${level} ${key}`)

test('shows what is open', () => {
  expect(names(draw())).toEqual(['1 Nord', '1 Sud'])
  expect(names(draw(['Nord']))).toEqual(['1 Nord', '2 Lille', '2 Amiens', '1 Sud'])
  expect(findWay(units, shape, ({ name }) => name === 'Caisse')).toEqual(['Lille', 'Nord'])
})

test('finds a text with the way to it, and lets people look into what was found', () => {
  expect(names(draw([], 'CAISSE'))).toEqual(['1 Nord', '2 Lille', '3 Caisse', '1 Sud', '2 Caisse sud'])
  expect(names(draw([], 'ete'))).toEqual(['1 Nord', '2 Lille', '3 Été'])
  expect(names(draw(['Lille'], 'lille'))).toEqual(['1 Nord', '2 Lille', '3 Caisse', '3 Été'])
})

test('the arrow keys go from row to row, inwards and back', () => {
  const rows = draw(['Nord', 'Lille'])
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
  expect([go('ArrowDown', 'Sud'), go('PageUp', 'Sud'), go('a', 'Sud')]).toEqual(['Sud', 'Nord', null])
})
