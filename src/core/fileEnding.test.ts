/*
 * Checks when a new name takes over the ending of the former one.
 */
import { expect, test } from 'vitest'
import { keepEnding } from './fileEnding'

// `.05` has no letter and `.Dupont` has more than five, so neither counts as an ending.
test.each([
  ['Vitrine', 'IMG_0042.JPG', 'Vitrine.JPG'],
  ['Réunion du 12.05 ', 'scan.pdf', 'Réunion du 12.05.pdf'],
  ['Note de M.Dupont', 'note.docx', 'Note de M.Dupont.docx'],
  ['vitrine.png', 'image.jpg', 'vitrine.png'],
  ['Film', 'IMG_1.mp4', 'Film.mp4'],
  ['Liste', 'README', 'Liste'],
  [' ', 'scan.pdf', ' '],
])('"%s" as the new name of %s becomes "%s"', (name, former, expected) => {
  expect(keepEnding(name, former)).toBe(expected)
})
