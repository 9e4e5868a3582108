/*
 * Checks which typed texts each kind of input accepts, and in which form they come back.
 */
import { expect, it } from 'vitest'
import { readInput, validateMail } from './addresses'
import type { InputKind } from './records'

// Null means refused: "+33612345678" lacks the leading 0, and blank text counts as nothing even
// for a kind without a pattern.
it.each<[InputKind, string, string | null]>([
  ['phone_number', '0612345678', '0612345678'],
  ['phone_number', '612345678', null],
  ['phone_number', ' 06 12.34-56 78', '0612345678'],
  ['phone_number', '+33612345678', null],
  ['postal_code', '4400', null],
  ['postal_code', ' 44000 ', '44000'],
  ['email', 'lise.roy@orival.test', 'lise.roy@orival.test'],
  ['email', 'Lise <lise@orival.test>', null],
  ['email', 'lise@orival', null],
  ['text', '   ', null],
])('a %s that says "%s" holds %s', (kind, typed, value) => expect(readInput(kind, typed)).toBe(value))

// "lise@" fails because no domain follows.
it('finds an address among other words', () => {
  expect(['écrire à lise@orival.test !', 'lise@', null].map(validateMail)).toEqual([true, false, false])
})
