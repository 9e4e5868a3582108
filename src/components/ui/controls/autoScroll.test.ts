/*
 * Checks the edges for a row 91 px high: at 509 it ends at exactly 600 and still fits, at 550 it
 * ends at 641.
 */
import { expect, it } from 'vitest'
import { getScrollDirection } from './autoScroll'

it.each([
  [-10, -1],
  [0, 0],
  [509, 0],
  [550, 1],
])('scrolls for a row whose top lies at %i of 600 px: %i', (top, direction) => {
  expect(getScrollDirection(top, 600)).toBe(direction)
})
