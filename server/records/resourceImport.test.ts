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

test.each([
  ['Windows', Buffer.from('fnMod\x8ale d\x82t\x82.pdf', 'latin1')],
  ['a Mac', Buffer.from('fnModèle dété.pdf'.normalize('NFD'))],
])('an archive from %s gives names with their accents', (_, name) => {
  const plain = 'x'.repeat(name.length)
  const archive = Buffer.from(zipSync({ [plain]: strToU8('a') }))
  for (let at = archive.indexOf(plain); at >= 0; at = archive.indexOf(plain)) name.copy(archive, at)
  expect(unpack(archive)!.entries.map(([own]) => own)).toEqual(['fnModèle dété.pdf'])
})

test('an archive gives the files at its top, and names those within folders', () => {
  const content = strToU8('a')
  const names = ['fnÀ 5 €.pdf', '12', 'Plans/fnB.pdf', '__MACOSX/._fnA.pdf', '.DS_Store', 'Plans/.DS_Store']
  const archive = zipSync({ ...Object.fromEntries(names.map((name) => [name, content])), 'Vide/': new Uint8Array() })
  const { entries, refused } = unpack(archive)!
  expect([entries.map(([name]) => name), refused.map(({ name }) => name)]).toEqual([
    ['12', 'fnÀ 5 €.pdf'],
    ['Plans/fnB.pdf'],
  ])
  expect(unpack(content)).toBeNull()
})
