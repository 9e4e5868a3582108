/*
 * Runs stores on temporary folders, or in memory, and checks what outlasts a close, a locked
 * database and changes to indexed records. Changes are written by a timer, so a test either closes
 * the store, which writes at once, or waits with `vi.waitFor`. Each folder is new, so no test
 * meets the records of another.
 */
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Database from 'libsql'
import { expect, it, vi } from 'vitest'
import { Store, isInUse } from './store'

interface Note {
  id: number
  text: string
}

it('never gives the number of a deleted record again, also after a restart', () => {
  const folder = mkdtempSync(join(tmpdir(), 'store-'))
  const first = new Store(folder)
  const { id } = first.collection<Note>('notes').insert({ text: 'a' })
  first.collection<Note>('notes').remove(id)
  // The record is gone before anything is written, so this stores only its number, from which the
  // second store counts on.
  first.close()
  const second = new Store(folder)
  expect(second.collection<Note>('notes').insert({ text: 'b' }).id).toBe(id + 1)
  second.close()
})

it('keeps what can’t be written, and writes it later', async () => {
  const folder = mkdtempSync(join(tmpdir(), 'store-'))
  const store = new Store(folder)
  const other = new Database(join(folder, 'quorvel.db'))
  const tell = vi.spyOn(console, 'error').mockImplementation(() => {})
  // Holds the write lock until the store has reported its failure. The retry a second later then
  // succeeds.
  other.exec('BEGIN IMMEDIATE')
  store.collection<Note>('notes').insert({ text: 'a' })
  await vi.waitFor(() => expect(tell).toHaveBeenCalled())
  other.exec('COMMIT')
  await vi.waitFor(() => expect(other.prepare('SELECT body FROM documents').all()).toHaveLength(1))
  store.close()
})

it('says whether a server has its records open', () => {
  const folder = mkdtempSync(join(tmpdir(), 'store-'))
  expect(isInUse(folder)).toBe(false)
  const store = new Store(folder)
  expect(isInUse(folder)).toBe(true)
  store.close()
  expect(isInUse(folder)).toBe(false)
})

it('finds records by their words in the order of the collection, whatever has happened to them', () => {
  const notes = new Store().collection<Note>('notes')
  const find = notes.indexedBy(({ text }) => text.split(' '))
  const texts = (word: string) => find(word).map(({ text }) => text)
  const [first, second, third] = ['a', 'a b', 'b a a'].map((text) => notes.insert({ text }))
  const early = find('a')
  expect([early, find('b'), find('c')]).toEqual([[first, second, third], [second, third], []])
  notes.remove(first.id)
  expect([early.length, texts('a')]).toEqual([3, ['a b', 'b a a']])
  // New words drop all lists. The next `find` builds them again in the collection's order, so "c
  // a" still precedes "a b".
  notes.update(second.id, { text: 'c' })
  notes.update(second.id, { text: 'c a' })
  notes.insert({ ...third, text: 'a b' })
  expect([texts('a'), texts('b'), texts('c')]).toEqual([['c a', 'a b'], ['a b'], ['c a']])
  // The index has noted the earlier words separately, so `update` notices the change although the
  // record itself was altered.
  second.text = 'd'
  notes.update(second.id)
  notes.insert({ text: 'a' })
  expect([texts('a'), texts('d')]).toEqual([['a b', 'a'], ['d']])
  notes.restore(() => [{ id: 9, text: 'e' }])
  expect([texts('a'), texts('e')]).toEqual([[], ['e']])
})
