/*
 * Checks sets of ids at the edges of their 32-bit words.
 */
import { expect, it } from 'vitest'
import { Crowd } from './crowd'

it('compares people, also beyond the first thousands', () => {
  // 31 is the top bit of the first word, 32 opens the second, and 5000 needs more than the initial
  // 64 words.
  const [one, other] = [new Crowd([1, 31, 32, 5000]), new Crowd([31, 5000, 90_000])]
  expect([one.size, other.size, one.countSharedWith(other), other.countSharedWith(one)]).toEqual([4, 3, 2, 2])
  const only = one.sharedWith(other, false)
  expect([1, 31, 32, 5000, 90_000].filter((id) => only.has(id))).toEqual([1, 32])
  expect(one.sharedWith(other).join(new Crowd([90_000])).size).toBe(3)
  one.put(1, false)
  one.put(80_000, false)
  expect([one.has(1), one.size]).toEqual([false, 3])
})
