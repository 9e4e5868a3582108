import { strToU8, zipSync } from 'fflate'
import { expect, test } from 'vitest'
import { readImportedName, unpack } from './resourceImport'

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

test('an archive gives the files at its top, and names those within folders', () => {
  const content = strToU8('a')
  const names = ['fnA.pdf', 'Plans/fnB.pdf', '__MACOSX/._fnA.pdf', '.DS_Store', 'Plans/.DS_Store']
  const archive = zipSync({ ...Object.fromEntries(names.map((name) => [name, content])), 'Vide/': new Uint8Array() })
  const { entries, refused } = unpack(archive)!
  expect([entries.map(([name]) => name), refused.map(({ name }) => name)]).toEqual([['fnA.pdf'], ['Plans/fnB.pdf']])
  expect(unpack(content)).toBeNull()
})
