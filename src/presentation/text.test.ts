/*
 * Holds the text helpers, the decoding of references and the attachment lookup to exact results.
 * Each row of the table names a function, one input and what it must return, and a single
 * assertion runs them all, so a new case needs no more than a row. What loadOrder prepares is
 * there before the first of them.
 */
import { beforeAll, expect, it } from 'vitest'
import { loadOrder } from '@/presentation/html/untangle'
import { attachmentIcon } from './attachmentIcon'
import { decodeEntities } from '@/core/html'
import { capitalize, getFirstLetter, getFirstWords, raiseFirst, striptags } from './text'

beforeAll(loadOrder)

// Tags go before the text is cut: the 300 letters of the style cost nothing, and of the 403
// characters left the first 300 stay, "Un " and 297 letters.
it.each([
  [capitalize, 'ÉCOLE', 'École'],
  [capitalize, null, ''],
  [raiseFirst, 'l’équipe de Léa', 'L’équipe de Léa'],
  [getFirstLetter, '🎉 fête', '🎉'],
  [getFirstWords, '<p>Pertes <5 % en <b>mai</b>&nbsp;</p>', 'Pertes <5 % en mai'],
  [
    getFirstWords,
    '<p>Un&nbsp;deux trois</p><p>quatre cinq six sept huit neuf</p>',
    'Un deux trois quatre cinq six sept huit…',
  ],
  [getFirstWords, `<p style="${'a'.repeat(300)}">Un ${'b'.repeat(400)}</p>`, `Un ${'b'.repeat(297)}…`],
  [decodeEntities, 'L&#039;&eacute;t&eacute; &lt;b&gt; <i>', "L'été <b> <i>"],
  [decodeEntities, 'orival.test/?a=1&region=2 &copy; 2026', 'orival.test/?a=1&region=2 © 2026'],
  [decodeEntities, `a${'&#7155;'.repeat(20)}`, `a${'\u1bf3'.repeat(9)}`],
  [striptags, `<p>a${'&#7155;'.repeat(20)}</p>`, `a${'\u1bf3'.repeat(9)}`],
  [striptags, '<p>L&#39;un</p>\n<p>deux<br>trois &lt;3<script>x</script></p>', "L'un\ndeux\ntrois <3"],
])('%o of %j', (change, text, result) => expect(change(text)).toBe(result))

it('knows files by their type', () => {
  expect(attachmentIcon({ type: 'text/csv' })).toBe('icon-office-file-xls-1')
  expect(attachmentIcon({ type: 'text/csv' }, 'color')).toBe('#8EF15C')
  // An unlisted type has no colour, so callers must expect null here.
  expect(attachmentIcon({ type: 'text/inconnu' }, 'color')).toBeNull()
  expect(attachmentIcon(undefined, 'description')).toBe('ATTACHMENT_FILE_DESCRIPTION_DEFAULT')
})
