/*
 * Checks that a match ignores case, accents and kinds of apostrophe, yet comes back as the name
 * writes it. Joined together, the three parts give the name again.
 */
import { expect, test } from 'vitest'
import { splitMatch } from './matching'

// In 'Cœurs légers' the œ counts as two letters, so 'urs le' begins at index 3 of the simplified
// text but at the third letter of the name.
test.each([
  ['Écoles et crèches', 'eco', ['', 'Éco', 'les et crèches']],
  ['Le marché de Noël', 'NOE', ['Le marché de ', 'Noë', 'l']],
  ['Re\u0301union', 'union', ['Re\u0301', 'union', '']],
  ['Vie de l’entreprise', "l'ent", ['Vie de ', 'l’ent', 'reprise']],
  ['Au cœur de la fe\u0302te', 'coeur de la fete', ['Au ', 'cœur de la fe\u0302te', '']],
  ['Cœurs légers', 'urs le', ['Cœ', 'urs lé', 'gers']],
  [' 12\u00a0 500 co\u00adlis', '500 colis', [' 12\u00a0 ', '500 co\u00adlis', '']],
  ['Serre chaude', 'serre ch', ['', 'Serre ch', 'aude']],
  ['🎉 La fête 🎈', 'fete', ['🎉 La ', 'fête', ' 🎈']],
  ['Jardin', 'vélo', ['Jardin', '', '']],
  ['Jardin', '', ['Jardin', '', '']],
])('in %j the match of %j keeps its own letters', (name, query, parts) => {
  expect(splitMatch(name, query)).toEqual(parts)
})
