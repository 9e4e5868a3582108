/*
 * Checks how staff lists are read and imported. The first tests hand small CSV texts, encoded to
 * bytes, straight to the reader and compare the people and the faults, whose row numbers start at
 * 1 and count the title line. The last test starts a server and posts whole lists as an admin; its
 * steps build on each other, because each real import changes the register that the next one
 * meets.
 */
import { readFileSync } from 'node:fs'
import { expect, it } from 'vitest'
import { startServer } from '../testing'
import { readStaffList, usualMapping } from './staffImport'

/**
 * Entries in `mapping` replace the usual ones, so a null there leaves a field without a column.
 * The custom "it" is used only where a field's column is "52".
 */
const read = (text: string, mapping: object) =>
  readStaffList(new TextEncoder().encode(text), {
    configs: { ...usualMapping, ...mapping },
    custom_values: { lang: 'it' },
  })

it('reads people from the columns that are named, and finds the wrong lines', () => {
  const text = 'Nom;Prénom;Mail;Clé;Né;Magasin\nRoux;Zoé;zoe@a.test;7;3/2/1999;Lyon\nRoux;Zoé;zoe@;7;31/02/1999;\n'
  const levels = [{ levelIndex: '2', column: '5' }]
  const { people, faults } = read(text, { birth_date: '4', birth_date_format: 'd/m/Y', lang: '52', levels })
  expect(people[0]).toMatchObject({
    last_name: 'Roux',
    birth_date: '1999-02-03',
    lang: 'it',
    levels: [{ name: 'Lyon' }],
  })
  expect(faults.map(({ row }) => row)).toEqual([3, 3, 3])
  expect(read(`a;b;c;d\nRoux;${'Zoé'.repeat(4000)};;7`, {}).faults).toHaveLength(1)
  // In Windows-1252, 0xe9 is "é"; before a semicolon it is invalid as UTF-8.
  const windows = new Uint8Array([...'Nom;x\nRen'].map((letter) => letter.charCodeAt(0)).concat(0xe9, 0x3b, 0x4c))
  expect(readStaffList(windows, { configs: usualMapping, custom_values: [] }).people[0].last_name).toBe('René')
})

it.each([
  ['no staff number', 'Nom;Prénom;Mail\nRoux;Zoé;zoe@a.test\nPetit;Jo;jo@a.test', 'D « Matricule » est vide'],
  ['the shop instead of it', 'a;b;c;d\nRoux;Zoé;;Lyon\nPetit;Jo;;Lyon', 'D « Matricule » est la même'],
  ['another order', 'a;b;c;d\n7;Roux;Zoé;zoe@a.test\n8;Petit;Jo;jo@a.test', 'C « Email » ne contient aucune adresse'],
])('names the expected columns once where a file has others: %s', (_name, text, fault) => {
  const { faults } = read(text, {})
  // The expected columns and one reason replace the faults of single lines, such as a missing key
  // in both.
  expect(faults).toHaveLength(2)
  expect(faults[0].message).toBe('Colonnes attendues : A « Nom », B « Prénom », C « Email », D « Matricule ».')
  expect(faults[1].message).toContain(fault)
})

it('takes a first line of titles for what it is, with or without addresses, and nobody for one', () => {
  const mapping = { ignore_first_row: false, email: null, registration_number: '2', key: '2' }
  const findRows = (first: string, more: object = {}) =>
    read(`${first}\nRoux;Zoé;7;zoe@a.test`, { ...mapping, ...more }).faults.map(({ row, message }) => [
      row,
      message.includes('« Ignorer la première ligne »'),
    ])
  expect(findRows('Nom;Prénom;Matricule')).toEqual([[1, true]])
  expect(findRows('LAST_NAME;First name;No;E-mail', { email: '3' })).toEqual([[1, true]])
  // Both names must be titles: "Nom" alone may be a surname.
  expect(findRows('Nom;Jean;8')).toEqual([])
})

it('dismisses only those who came with the same list', async () => {
  const { server, visitor } = await startServer()
  const admin = await visitor('admin@demo.test')
  const send = async (text: string, more: object) => {
    const upload = server.files.keepContent(
      new TextEncoder().encode(text),
      { name: 'a.csv', type: 'text/csv' },
      server.people.byName('admin@demo.test')!,
    )
    return admin.post('/imports/employees', { file: { hard_name: upload.id }, configId: 1, ...more })
  }
  // Without `trim`, a final line break would count as one of the three lines cut off below.
  const march = readFileSync('server/demo/imports/saisonniers-mars.csv', 'utf8').trim().split('\n')
  const staff = server.store.collection<{ id: number; has_left?: boolean }>('employees')
  const countGone = () => staff.filter(({ has_left }) => Boolean(has_left)).length

  const shorter = march.slice(0, -3).join('\n')
  expect((await send(shorter, { dryRun: true })).body).toEqual({ enabledEmployees: 21, disabledEmployees: 3 })
  expect(countGone()).toBe(0)
  expect((await send(shorter, { onlyCreate: true })).body.disabledEmployees).toBe(0)
  await send(shorter, {})
  expect(countGone()).toBe(3)
  const { status, body } = await send(readFileSync('server/demo/imports/saisonniers-avril.csv', 'utf8'), {})
  expect([status, body.errors.map(({ row }: { row: number }) => row)]).toEqual([400, [8, 13, 19, 27]])
  // One faulty line rejects the whole list, so the count stays at 3.
  expect(countGone()).toBe(3)
  await server.close()
})
