/*
 * Two tables set down what is dialled for a number as written, and which texts count as a number
 * at all.
 */
import { expect, test } from 'vitest'
import { isTelephone, isWholeNumber, toDialled } from './telephone'

// With two numbers joined by " - ", the 20 figures exceed 15, so the text is cut after the tenth,
// where a separator and a 0 follow. In "24h/24" reading stops before the hour.
test.each([
  ['+33 (0)4 65 71 42 87', '+33465714287'],
  ['(+33) (0) 4.65.71.42.87', '+33465714287'],
  ['0033(0)4-65-71-42-87', '0033465714287'],
  ['(0)4 65 71 42 87', '0465714287'],
  ['04\u202f65\u00a071\u201142\u201187', '0465714287'],
  ['04 65 71 42 87 / 06 12 34 56 78', '0465714287'],
  ['04 65 71 42 87 - 06 12 34 56 78', '0465714287'],
  ['+33 (0)4 65 71 42 87 – +33 (0)6 12 34 56 78', '+33465714287'],
  ['04/65/71/42/87 poste 12', '0465714287'],
  ['04 65 71 42 87 (9h-18h)', '0465714287'],
  ['+33 (0)4 65 71 42 87 (4512)', '+33465714287'],
  ['0 800 12 34 56 24h/24, 7j/7', '0800123456'],
  ['+1 (415) 555-2671', '+14155552671'],
  ['Tél. (accueil) : 04 65 71 42 87', '0465714287'],
  ['112', '112'],
  ['aucun', ''],
])('for %j a phone dials %j', (written, dialled) => expect(toDialled(written)).toBe(dialled))

// Invisible direction marks are dropped before the check. "112" is a number, but has fewer than
// the 8 figures of a whole one.
test.each([
  ['+33 (0)4 65 71 42 87', true, true],
  ['(+33) 4 65 71 42 87', true, true],
  ['\u202d06 12 34 56 78\u202c', true, true],
  ['112', true, false],
  ['04 65 71 42 87 poste 12', false, false],
  ['192.168.1.10', false, false],
])('%j is a number: %s, a whole one: %s', (text, isNumber, isWhole) => {
  expect([isTelephone(text), isWholeNumber(text)]).toEqual([isNumber, isWhole])
})
