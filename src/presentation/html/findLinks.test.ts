/*
 * Looks for web and mail addresses in sentences with quotes, emoji and missing blanks, and checks
 * each result against the text it came from.
 */
import { expect, test } from 'vitest'
import { findLinks } from './findLinks'

test.each([
  ['Lire «https://orival.test/noël», puis signer', ['https://orival.test/noël']],
  [
    '“orival.com/a”, ‘www.orival.com’ et la suite sur https://orival.test/été…',
    ['orival.com/a', 'www.orival.com', 'https://orival.test/été'],
  ],
  ['https://orival.test/?q=«été»', ['https://orival.test/?q=«été»']],
  ['«Lire https://orival.test/a.» ou https://orival.test/b\u200b', ['https://orival.test/a', 'https://orival.test/b']],
  ['👉🏽orival.com/a😉, 👩‍💻orival.com, https://orival.test/❤️', ['orival.com/a', 'orival.com', 'https://orival.test/❤️']],
  ["Si cela convient.si oui, c'est fini.Il reste orival.si/a", ['orival.si/a']],
])('%j leads to %j', (text, values) => {
  const links = findLinks(text)
  expect(links.map(({ value }) => value)).toEqual(values)
  for (const { value, href, start, end } of links) {
    // The offsets must skip what was cut off in front: in "👉🏽orival.com/a😉" the hand takes four
    // positions, so the link runs from 4 to 16.
    expect(text.slice(start, end)).toBe(value)
    expect(href.endsWith(value)).toBe(true)
  }
})
