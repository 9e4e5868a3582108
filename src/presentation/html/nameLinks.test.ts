/*
 * Checks when a link gets its address written behind its words: `nameLinks` runs on one link
 * within a paragraph, and the expected paragraph differs only by what stands between link and full
 * stop.
 */
import { expect, it } from 'vitest'
import { nameLinks } from './nameLinks'

it.each([
  [`href="https://a.test/L'Isle d'Abeau.pdf"`, 'Plan', " (https://a.test/L'Isle d'Abeau.pdf)"],
  [`target="_blank" href='https://a.test/?b=1&amp;c=2'`, '<b>Rejoindre</b>', ' (https://a.test/?b=1&amp;c=2)'],
  ['href="mailto:zoe@a.test?subject=Inscription"', 'Zoé', ' (zoe@a.test)'],
  ['href="https://a.test/"', 'a.<b>test</b>', ''],
  ['href="https://a.test/i.png"', '<img src="https://a.test/i.png">', ' (https://a.test/i.png)'],
  ['href="#haut"', 'Haut', ''],
  ['class="a"', 'Rien', ''],
])('a link with %s says where it leads', (attributes, words, added) => {
  const link = `<a ${attributes}>${words}</a>`
  // An empty `added` demands the paragraph back unchanged.
  expect(nameLinks(`<p>${link}.</p>`)).toBe(`<p>${link}${added}.</p>`)
})
