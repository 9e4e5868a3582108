/*
 * Fixes what the Quill helpers return for mentions, empty last lines and link addresses, using
 * plain values without an editor.
 */
import { expect, it } from 'vitest'
import { Quill } from './quill'

it('tells who is mentioned, in the order of the text, and who is new', () => {
  const mention = (id: number | string) => ({ insert: { mention: { id, value: 'Ana' } } })
  // Text, an image and a piece without `insert` are passed over. Both '7' and 7 become 7, and
  // repeats stay.
  const ops = [{ insert: 'Merci ' }, mention('7'), {}, mention(7), { insert: { image: '/a.png' } }, mention(9)]
  expect(Quill.extractMentions({ ops })).toEqual([7, 7, 9])
  expect(Quill.getOnlyNewMentions([7, 9, 7], [9])).toEqual([7, 7])
})

it.each([
  ['<p>a</p><p><br></p><p>b</p><p class="ql-align-center"><br></p><p><br></p>', '<p>a</p><p><br></p><p>b</p>'],
  ['<p><br></p>', ''],
  ['a<br>', 'a<br>'],
  ['', ''],
])('takes the empty lines from the end of %j', (html, expected) => expect(Quill.withoutEmptyEnd(html)).toBe(expected))

// URL parsing drops the leading space and the tab, so that address still counts as javascript:.
// The path takes https: from the base, yet comes back as written.
it.each([
  ['https://example.org', true],
  ['mailto:rh@example.org', true],
  ['tel:+33123456789', true],
  ['sms:+33612345678', true],
  ['/posts/12?a=1', true],
  ['javascript:alert(1)', false],
  [' java\tscript:alert(1)', false],
  ['data:text/html,a', false],
  ['ftp://example.org', false],
])('lets a link lead to %j: %s', (address, isKept) =>
  expect(Quill.toLinkAddress(address)).toBe(isKept ? address : 'about:blank'),
)
