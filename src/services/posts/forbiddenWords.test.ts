/*
 * Checks which words are found in a text, for whom the check is on, and whether the lists in the
 * translation catalogues leave everyday sentences alone. The first and last groups set the
 * platform's list and call `getMatches`, which ignores roles; the middle one goes through
 * `hasMatches`, which asks for them first.
 */
import { expect, test } from 'vitest'
import { Config } from '@/core/config/config'
import { setUpPlatform } from '@/core/config/setup'
import { RoleStore } from '@/core/roles'
import german from '@/translations/dech/catalogue.json'
import english from '@/translations/en/catalogue.json'
import spanish from '@/translations/es/catalogue.json'
import french from '@/translations/fr/catalogue.json'
import bulgarian from '@/translations/bu/catalogue.json'
import dutch from '@/translations/nl-be/catalogue.json'
import portuguese from '@/translations/pt/catalogue.json'
import { ForbiddenWords } from './forbiddenWords'

/**
 * The "\r", the empty line and the line of spaces must vanish, as a blank word would give a
 * pattern that matches where no word is. "3.5 (net" needs escaping: its dot would otherwise match
 * "3x5", and its open bracket would make the pattern invalid.
 */
const list = "crétin\r\n\n   \nbras cassé\ncoeur\nva t'en\n3.5 (net\nглупак\n笨蛋"

test.each([
  ['Espèce de CRETIN, CRÉTIN !', ['CRETIN', 'CRETIN']],
  ['des crétineries', []],
  ['Un bras cassé, un cœur', ['bras casse', 'coeur']],
  ['Va t’en !', ['Va t’en']],
  ['<p>3.5 (net) et 3x5 (net</p>', ['3.5 (net']],
  ['Ти си ГЛУПАК!', ['ГЛУПАК']],
  ['глупаците', []],
  ['你是笨蛋吗', ['笨蛋']],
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
  // An internal person is checked only with the role for internals, anybody else only with the one
  // for externals. No list is set here, so the result counts on one that holds "crétin".
  RoleStore.replace(roles)
  expect(ForbiddenWords.hasMatches('crétin')).toBe(expected)
})

// Matches follow the order of the list, not of the sentence, and each entry is searched for on its
// own: "Vete a la mierda" also yields "mierda". Accents are removed on both sides, so an entry
// that differs from a harmless word by an accent alone would hit that word too.
test.each([
  [french, 'Quel connard, ces SALAUDS', ['connard', 'SALAUDS']],
  [french, "L'accès doit rester dégagé : sortez les ordures, puis les andouilles de Guéméné et le pain bâtard", []],
  [french, 'Question idiote : le plan de retrait, qui le pilote ?', []],
  [english, 'Piss off, you wankers', ['Piss off', 'wankers']],
  [english, "Customers get lost here: the last loser's prize is a jerk chicken", []],
  [spanish, 'Vete a la mierda, GILIPOLLAS', ['GILIPOLLAS', 'mierda', 'Vete a la mierda']],
  [spanish, 'El cono, la zorra, el capullo de la rosa, el panchito y quien hace tortillas disputan el puesto', []],
  [portuguese, 'Foda-se, que MERDA', ['Foda-se', 'MERDA']],
  [portuguese, 'O corno da abundância, o broche da montra e o pão do painel', []],
  [bulgarian, 'Тъпак! Млъкни, ИДИОТ', ['ИДИОТ', 'Тъпак']],
  [bulgarian, 'Боклукът е до кучката, тъпанарят свири, а мангалът е идиотски шибан от вятъра', []],
  [dutch, 'Hou uw bakkes, KLOOTZAK', ['Hou uw bakkes', 'KLOOTZAK']],
  [dutch, 'Fruit rot op de band: de eikels en de kloten touw liggen naast de teef en de makaken', []],
  [german, 'Halt die Fresse, du ARSCHLOCH! So eine Scheiße', ['ARSCHLOCH', 'Halt die Fresse', 'Scheisse']],
  [german, 'Am Schwanz der Schlange steht ein Esel, die Zicke liegt im Blumenbeet und der Schuss sass', []],
])('the lists that the platform brings hit insults only: %#', (texts, sentence, matches) => {
  setUpPlatform()
  Config.overrideCurrentPlatform({ forbidden_words_for_externals: texts.ADMIN_FORBIDDEN_WORDS_FOR_EXTERNALS })
  expect(ForbiddenWords.getMatches(sentence)).toEqual(matches)
})
