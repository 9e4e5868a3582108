/*
 * Checks how typed addresses are completed, and which texts count as an e-mail address.
 */
import { expect, it } from 'vitest'
import { completeAddress, isEmail } from './addresses'

it.each([
  [' example.org/a?b=1 ', 'https://example.org/a?b=1'],
  ['www.orival.local:8080', 'https://www.orival.local:8080'],
  ['intranet/été', 'https://intranet/été'],
  ['rh@example.org', 'mailto:rh@example.org'],
  ['http://example.org', 'http://example.org'],
  ['tel:112', 'tel:112'],
  ['/posts/12', '/posts/12'],
  ['voir le site', 'voir le site'],
  ['', ''],
])('completes the address "%s" to "%s"', (typed, address) => expect(completeAddress(typed)).toBe(address))

// Spaces around are trimmed, but the domain needs a dot, and its parts can't begin with a hyphen.
it.each([
  ["jean.o'neil+mail@sub.quorvel.test ", true],
  ['zoé@société.example', true],
  ['écrire à ada@quorvel.test', false],
  ['ada@quorvel.test,', false],
  ['ada@localhost', false],
  ['ada@-quorvel.-test', false],
  ['@quorvel.test', false],
])('%s is an e-mail address: %s', (text, expected) => {
  expect(isEmail(text)).toBe(expected)
})
