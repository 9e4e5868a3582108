import { expect, test } from 'vitest'
import { readImportedName } from './resourceImport'

test.each([
  [
    'anAccueil_ouMagasins_ouSiège_sl1_fnCharte de l’accueil.pdf',
    'Accueil',
    ['Magasins', 'Siège'],
    1,
    'Charte de l’accueil.pdf',
  ],
  ['fnplan_du_rayon.png', undefined, [], 0, 'plan_du_rayon.png'],
  ['sl3_fnTarifs 2026.v2.xlsx', undefined, [], 3, 'Tarifs 2026.v2.xlsx'],
])('the name %s says where a file goes, and for whom', (name, article, groups, level, fileName) => {
  expect(readImportedName(name)).toEqual({ ...(article && { article }), groups, level, fileName })
})

test.each(['Charte.pdf', 'anAccueil_Charte.pdf', 'sl7_fnCharte.pdf', 'anAccueil_fn'])('%s follows no rule', (name) => {
  expect(readImportedName(name)).toBeNull()
})
