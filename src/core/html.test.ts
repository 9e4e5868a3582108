/*
 * Pins the borders of `withoutTags` and `isEmptyHtml`: a "<" that opens no complete tag stays
 * text, and a picture alone counts as content.
 */
import { expect, it } from 'vitest'
import { isEmptyHtml, withoutTags } from './html'

it.each([
  ['<p title="a">un</p><br/><o:p>deux</o:p><!-- trois -->', 'undeux'],
  ['a < b, c > d, <3, <p', 'a < b, c > d, <3, <p'],
  ['Ana <ana@example.org>', 'Ana <ana@example.org>'],
])('%j without tags', (html, text) => expect(withoutTags(html)).toBe(text))

it.each([
  [null, true],
  ['<p>&nbsp;<br></p>', true],
  ['<p><img src="/a.png"></p>', false],
  ['<p>a</p>', false],
])('%j is empty: %s', (html, isEmpty) => expect(isEmptyHtml(html)).toBe(isEmpty))
