import { expect, test } from 'vitest'
import { normalize, splitMatch } from './matching'

test.each([
  ['Écoles et crèches', 'eco', ['', 'Éco', 'les et crèches']],
  ['Le marché de Noël', 'NOE', ['Le marché de ', 'Noë', 'l']],
  ['Re\u0301union', 'union', ['Ré', 'union', '']],
  ['Serre chaude', 'serre ch', ['', 'Serre ch', 'aude']],
  ['🎉 La fête 🎈', 'fete', ['🎉 La ', 'fête', ' 🎈']],
  ['Jardin', 'vélo', ['Jardin', '', '']],
  ['Jardin', '', ['Jardin', '', '']],
])('in %j the match of %j keeps its own letters', (name, query, parts) => {
  expect(splitMatch(name, query)).toEqual(parts)
})

test('what is absent is an empty text', () => expect([normalize(undefined), normalize(' ÉTÉ ')]).toEqual(['', 'ete']))
