/*
 * Checks the page numbers around the current page, and the heading of a tile without a picture.
 */
import { expect, test } from 'vitest'
import type { TilePost } from '@/services/posts/tile/records'
import type { Workspace } from '@/services/workspaces/records'
import { getHeading, getPageNumbers } from './tiles'

test.each([
  [1, 10, '1 2 3 4 5 6 7'],
  [5, 10, '3 4 5 6 7 8 9'],
  [9, 10, '4 5 6 7 8 9 10'],
  [2, 3, '1 2 3'],
  [1, 1, '1'],
])('on page %i of %i one sees %s', (page, total, expected) => {
  expect(getPageNumbers(page, total).join(' ')).toBe(expected)
})

test('without a picture a tile says what its post is about', () => {
  const write = (post: object, settings: object = {}) => getHeading(post as TilePost, settings as Workspace)
  // The empty value is dropped before three are taken, so "Nord" still fits and "Sud" doesn't.
  // "Développement" has 13 letters, one too many.
  const inputs = [['Développement', ''], ['Lyon'], ['Nord', 'Sud']]
  expect(write({ inputs })).toBe('#Développemen..., #Lyon, #Nord')
  // The tags don't count: 71 letters remain and are cut to 70.
  const title = { inputs, inputTitle: { text: `<b>${'a'.repeat(71)}</b>` } }
  expect(write(title, { display_title_in_tiles: true })).toBe(`${'a'.repeat(70)}…`)
  expect(write(title)).toContain('#Lyon')
})
