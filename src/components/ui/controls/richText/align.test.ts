/*
 * Writes each place as a digit and -1 as a dash: "ab" in "xay" gives "1-", since only "a" is
 * found.
 */
import { expect, it } from 'vitest'
import { align } from './align'

it.each([
  ['abc', 'abc', '012'],
  ['', 'ab', ''],
  ['abc', '', '---'],
  ['abcd', 'bcda', '-012'],
  ['a.b.c', 'A.b.C', '-123-'],
  ['.ab.c', 'x.yz.ab.c', '15678'],
  ['ab', 'xay', '1-'],
])('finds the lines of %j in %j', (before, after, places) => {
  const found = align([...before], [...after])
  expect(found.map((place) => (place < 0 ? '-' : place)).join('')).toBe(places)
})
