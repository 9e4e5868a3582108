/*
 * Checks the arithmetic of `getCrop` without a canvas: each row gives a source size and options,
 * then the expected part and target size.
 */
import { expect, it } from 'vitest'
import { getCrop, type CropOptions } from './crop'

type Part = [x: number, y: number, width: number, height: number]

// In the last row the part is 500 wide, so the asked start of 900 is pulled back to 1000 - 500 =
// 500.
it.each<[string, [number, number], CropOptions, Part, [number, number]]>([
  ['the middle of a wide picture', [1000, 500], { width: 500, height: 500 }, [250, 0, 500, 500], [500, 500]],
  ['the middle of a tall picture, enlarged', [400, 1200], { width: 500, height: 500 }, [0, 400, 400, 400], [500, 500]],
  ['the whole picture for one measure', [1000, 500], { width: 200 }, [0, 0, 1000, 500], [200, 100]],
  ['no part beyond the edge', [1000, 500], { width: 9, height: 9, startX: 900 }, [500, 0, 500, 500], [9, 9]],
])('takes %s', (_, [width, height], options, part, size) => {
  const crop = getCrop({ width, height }, options)
  expect([crop.part.x, crop.part.y, crop.part.width, crop.part.height]).toEqual(part)
  expect([crop.target.width, crop.target.height]).toEqual(size)
})
