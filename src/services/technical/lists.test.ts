import { expect, it } from 'vitest'
import { remember, toColumns, toSortedText } from './lists'

it('shows lists in two columns, and names in their order', () => {
  expect([toColumns([1]), toColumns([1, 2, 3, 4, 5])]).toEqual([
    [[1], []],
    [
      [1, 2, 3],
      [4, 5],
    ],
  ])
  expect(toSortedText({ b: 1, a: { d: 2, c: 3 } })).toMatch(/"a": \{\s+"d": 2,\s+"c": 3\s+\},\s+"b": 1/)
})

it('remembers ten queries, the latest first and each once', () => {
  const history = Array.from({ length: 11 }, (_, index) => `${index}`).reduce(remember, [] as string[])
  expect(history).toHaveLength(10)
  expect(remember(history, '5').slice(0, 2)).toEqual(['5', '10'])
  expect(remember(history, '5')).toHaveLength(10)
})
