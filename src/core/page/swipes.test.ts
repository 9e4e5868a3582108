/*
 * Checks readSwipe just inside and just outside its limits.
 */
import { expect, test } from 'vitest'
import { readSwipe } from './swipes'

/**
 * A third is 130 across and 300 down, and both must be exceeded: ending at x 140 goes back, at 130
 * it means nothing.
 */
const page = { width: 390, height: 900 }

test.each([
  ['from the left edge to the right', [99, 300], [140, 300], 'back'],
  ['beginning too far from the edge', [100, 300], [300, 300], null],
  ['ending within the first third', [10, 300], [130, 300], null],
  ['too slanting', [10, 300], [300, 401], null],
  ['to the left', [90, 300], [5, 300], null],
  ['down by more than a third', [200, 100], [200, 401], 'close'],
  ['up by exactly a third', [200, 400], [200, 100], null],
])('a swipe %s', (_, [x, y], [toX, toY], meaning) => {
  expect(readSwipe({ from: { x, y }, to: { x: toX, y: toY } }, page)).toBe(meaning)
})
