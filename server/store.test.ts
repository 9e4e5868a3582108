import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Database from 'libsql'
import { expect, it, vi } from 'vitest'
import { Store } from './store'

interface Note {
  id: number
  text: string
}

it('never gives the number of a deleted record again, also after a restart', () => {
  const folder = mkdtempSync(join(tmpdir(), 'store-'))
  const first = new Store(folder)
  const { id } = first.collection<Note>('notes').insert({ text: 'a' })
  first.collection<Note>('notes').remove(id)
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
  other.exec('BEGIN IMMEDIATE')
  store.collection<Note>('notes').insert({ text: 'a' })
  await vi.waitFor(() => expect(tell).toHaveBeenCalled())
  other.exec('COMMIT')
  await vi.waitFor(() => expect(other.prepare('SELECT body FROM documents').all()).toHaveLength(1))
  store.close()
})
