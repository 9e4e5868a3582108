/*
 * Checks that flat texts survive merging and regrouping by language, and how keys are searched.
 */
import { expect, it } from 'vitest'
import { applyChanges, findChanges } from './differences'
import { findKeys, flatten, unflatten } from './translations'

it('joins what two people have reworded, and forgets a language without texts', () => {
  const before = flatten({ fr: { A: 'Un' }, en: { B: 'Two' } })
  const own: typeof before = { ...before, 'en/A': 'One' }
  // Null marks a removed text. It was the only French one, so `fr` disappears.
  own['fr/A'] = null
  // Only the first slash separates the language, so the key 'a/b' stays whole.
  const now = flatten({ fr: { A: 'Un' }, en: { B: 'Two!' }, es: { 'a/b': 'x' } })
  expect(unflatten(applyChanges(now, findChanges(before, own)!))).toEqual({
    en: { A: 'One', B: 'Two!' },
    es: { 'a/b': 'x' },
  })
})

it('finds a key by its name, its text or the words that were replaced', () => {
  const find = (query: string, onlyCustom = false) =>
    findKeys(
      { SAVE_BUTTON: 'Enregistrer', HELLO: 'Bonjour' },
      { HELLO: 'Salut', OWN: 'À nous' },
      { query, onlyCustom },
    ).join()
  // 'bonj' still finds HELLO by the catalogue's text, although 'Salut' replaces it.
  expect([find('BUTTON'), find('bonj'), find('salut'), find('', true), find('')]).toEqual([
    ...['SAVE_BUTTON', 'HELLO', 'HELLO', 'HELLO,OWN'],
    'HELLO,SAVE_BUTTON,OWN',
  ])
})
