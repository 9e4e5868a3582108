/*
 * Opens two levels by their rows, then folds and reopens the root to see what has stayed open.
 */
import { expect, test } from 'vitest'
import { useTree } from './useTree'

interface Item {
  id: number
  children?: Item[]
}

test('what is folded takes along what is open within it', () => {
  const items: Item[] = [{ id: 1, children: [{ id: 2, children: [{ id: 3 }] }] }]
  const { rows, toggle } = useTree({ items, keyOf: ({ id }) => `${id}`, textOf: ({ id }) => `${id}` }, () => false)
  const draw = () => rows.value.map(({ key }) => key).join()
  toggle(rows.value[0])
  toggle(rows.value[1])
  expect(draw()).toBe('1,2,3')
  // Folding 1 also drops 2 from the open keys, so 3 stays hidden afterwards.
  toggle(rows.value[0])
  toggle(rows.value[0])
  expect(draw()).toBe('1,2')
})
