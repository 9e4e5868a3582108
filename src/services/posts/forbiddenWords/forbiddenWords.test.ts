/*
 * Checks the matching of a short list against texts, and which roles switch the check on. Matches
 * are expected without accents but with the capitals of the text.
 */
import { expect, test } from 'vitest'
import { Config } from '@/core/config/config'
import { setUpPlatform } from '@/core/config/setup'
import { RoleStore } from '@/core/roles'
import { ForbiddenWords } from './forbiddenWords'

/**
 * Holds a carriage return, blank lines and characters with a meaning in patterns, none of which
 * may change what is found.
 */
const list = 'crétin\r\n\n   \nbras cassé\ncoeur\n3.5 (net'

test.each([
  ['Espèce de CRETIN, CRÉTIN !', ['CRETIN', 'CRETIN']],
  ['des crétineries', []],
  ['Un bras cassé, un cœur', ['bras casse', 'coeur']],
  ['<p>3.5 (net) et 3x5 (net</p>', ['3.5 (net']],
  [undefined, []],
])('%s holds %j', (text, matches) => {
  setUpPlatform()
  Config.overrideCurrentPlatform({ forbidden_words_for_externals: list })
  expect(ForbiddenWords.getMatches(text)).toEqual(matches)
})

test.each([
  [['ROLE_INTERNAL', 'HAS_WORD_FILTER_FOR_EXTERNALS'], false],
  [['ROLE_INTERNAL', 'HAS_WORD_FILTER_FOR_INTERNALS'], true],
  [['HAS_WORD_FILTER_FOR_INTERNALS'], false],
  [['HAS_WORD_FILTER_FOR_EXTERNALS'], true],
])('with %j the check applies: %s', (roles, expected) => {
  // The roles are replaced as a whole, so none is left over from the case before.
  RoleStore.replace(roles)
  expect(ForbiddenWords.hasMatches('crétin')).toBe(expected)
})
