/*
 * Checks by tables that `simplify` brings different spellings to one form, and that `lookFor`
 * compares by it.
 */
import { expect, test } from 'vitest'
import { lookFor, simplify } from './simplify'

test.each([
  ['Vie de l’entreprise', "vie de l'entreprise"],
  ['N’DIAYE, Nʼdiaye, N´Diaye', "n'diaye, n'diaye, n'diaye"],
  ['Au CŒUR de l’\u00c6gir, stra\u00dfe', "au coeur de l'aegir, strasse"],
  ['12\u202f500\u00a0€ — Saint\u2011Étienne', '12 500 € - saint-etienne'],
  ['E\u0301te\u0301 \n 20\u00ad26 ', 'ete 2026'],
  ['Тъпак 한', simplify('тъпак 한')],
  [null, ''],
])('%j is compared as %j', (text, simple) => expect(simplify(text)).toBe(simple))

// The typed text is split at blanks and dashes, and each word must occur somewhere. Nothing typed
// gives one empty word, which is in every text.
test.each([
  ['Orival Saint-Étienne', 'saint etienne', true],
  ['Orival Saint Étienne', 'SAINT-ETIENNE', true],
  ['Émilie Vandamme', 'vandamme emilie', true],
  ['Émilie Vandamme', 'emilie vasseur', false],
  ['Lyon', '', true],
])('in %j one who looks for %j finds something: %s', (text, typed, isFound) =>
  expect(lookFor(typed)(text)).toBe(isFound),
)
