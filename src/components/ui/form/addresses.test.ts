/*
 * Pins down how copied text turns into one address a line, whatever separators and brackets
 * surround the addresses.
 */
import { expect, it } from 'vitest'
import { toAddressLines } from './addresses'

it.each([
  ['a mail program', 'Allard, Perrine <p.allard@demo.test>; "Jo" <jo@demo.test>, li@demo.test', 'p.allard jo li'],
  ['columns of a table', 'Perrine Allard\tp.allard@demo.test\tNantes\r\nJo\tjo@demo.test\tLille\r\n', 'p.allard jo'],
  ['a letter', "'p.allard@demo.test'; Jo (jo@demo.test), mailto:li@demo.test\u200b.", 'p.allard jo li'],
  ['one line with blanks', ' jo@demo.test li@demo.test ', 'jo li'],
])('puts addresses from %s on a line each', (_, copied, names) => {
  expect(toAddressLines(copied).replaceAll('@demo.test', '').split('\n')).toEqual(names.split(' '))
})

// In an entry without tabs, the words after its last address stay as a line of their own; those
// before an address are dropped.
it('keeps a name without an address, so that it is told as unknown', () => {
  expect(toAddressLines('jo@demo.test, Perrine Allard')).toBe('jo@demo.test\nPerrine Allard')
})
