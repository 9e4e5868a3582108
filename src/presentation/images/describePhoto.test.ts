/*
 * Checks which file names are kept as a picture's description and which fall back to `UI_IMAGE`.
 */
import { expect, test } from 'vitest'
import { describePhoto } from './describePhoto'

// One word of three letters, such as "été", is enough.
test.each([
  ['Tomates sous la verrière.jpg', 'Tomates sous la verrière'],
  ['L’été 2026.jpeg', 'L’été 2026'],
  ['Plan.png', 'Plan'],
  ['Réunion du 12.05', 'Réunion du 12.05'],
  ['IMG_0042.webp', 'UI_IMAGE'],
  ['DSC01234.JPG', 'UI_IMAGE'],
  ['image (1).png', 'UI_IMAGE'],
  ['3f2a9c1e-77b0-4d1f.jpg', 'UI_IMAGE'],
  [undefined, 'UI_IMAGE'],
])('a picture called %s reads "%s"', (name, words) => expect(describePhoto(name)).toBe(words))
