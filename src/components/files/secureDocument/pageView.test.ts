/*
 * Checks the limits and rounding of `zoom`, and where `fit` lays a page on a square surface of
 * 400.
 */
import { expect, test } from 'vitest'
import { createPageView, fit, zoom } from './pageView'

test('ten steps nearer stop at three times the size, three steps away at 60 %', () => {
  const go = (steps: number, direction: 1 | -1) =>
    Array.from({ length: steps }).reduce<number>((scale) => zoom(scale, direction), 1)
  // Two steps away already reach 0.6, and the third is held there.
  expect([go(3, 1), go(10, 1), go(2, -1), go(3, -1)]).toEqual([1.6, 3, 0.6, 0.6])
})

test.each([
  ['a wide page fills the width', { width: 800, height: 200 }, {}, [0, 150, 400, 100]],
  ['a tall page fills the height', { width: 100, height: 400 }, {}, [150, 0, 100, 400]],
  ['enlarged, it stays in the middle', { width: 100, height: 400 }, { scale: 2 }, [100, -200, 200, 800]],
  ['moved, it follows', { width: 100, height: 400 }, { offset: { x: 5, y: -5 } }, [155, -5, 100, 400]],
])('%s', (_, page, view, [x, y, width, height]) => {
  // Enlarged, the ratio is min(4, 1) * 2 = 2: the page measures 200 by 800 and starts at (400 -
  // 800) / 2 = -200.
  expect(fit({ width: 400, height: 400 }, page, { ...createPageView(), ...view })).toEqual({ x, y, width, height })
})
