import { mkdirSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'libsql'

export interface Entity {
  id: number | string
}

/** A record that may still lack its id: the collection then counts on from the highest number. */
export type New<T extends Entity> = Omit<T, 'id'> & { id?: T['id'] }

type Changed = (collection: string, id: Entity['id']) => void

/** Records live in memory and are handed out as they are: after changing one in place, call `update(id)`. */
export class Collection<T extends Entity> {
  private readonly records = new Map<T['id'], T>()
  private last = 0

  constructor(
    private readonly name: string,
    stored: T[],
    private readonly changed: Changed,
  ) {
    for (const record of stored) this.keep(record)
  }

  get size() {
    return this.records.size
  }

  all(): T[] {
    return [...this.records.values()]
  }

  get(id: T['id'] | null | undefined): T | undefined {
    return id == null ? undefined : this.records.get(id)
  }

  find(matches: (record: T) => boolean): T | undefined {
    for (const record of this.records.values()) if (matches(record)) return record
    return undefined
  }

  filter(matches: (record: T) => boolean): T[] {
    return this.all().filter(matches)
  }

  /** Adds a record, or replaces the one that has its id. */
  insert(record: New<T>): T {
    const kept = { ...record, id: record.id ?? this.last + 1 } as T
    this.keep(kept)
    this.changed(this.name, kept.id)
    return kept
  }

  update(id: T['id'], changes: Partial<T> = {}): T | undefined {
    const record = this.records.get(id)
    if (!record) return undefined
    Object.assign(record, changes, { id })
    this.changed(this.name, id)
    return record
  }

  remove(id: T['id']): boolean {
    const removed = this.records.delete(id)
    if (removed) this.changed(this.name, id)
    return removed
  }

  removeWhere(matches: (record: T) => boolean): number {
    return this.filter(matches).filter((record) => this.remove(record.id)).length
  }

  private keep(record: T) {
    this.records.set(record.id, record)
    if (typeof record.id === 'number') this.last = Math.max(this.last, record.id)
  }
}

/** Collections of JSON documents in one SQLite file; without a folder they are gone when the server stops. */
export class Store {
  private readonly database: Database.Database
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each collection has its own record type
  private readonly collections = new Map<string, Collection<any>>()
  private readonly unwritten = new Map<string, Set<Entity['id']>>()
  private writing: NodeJS.Immediate | null = null

  constructor(folder?: string) {
    if (folder) mkdirSync(folder, { recursive: true })
    this.database = new Database(folder ? join(folder, 'quorvel.db') : ':memory:')
    if (folder) this.database.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL')
    this.database.exec(`CREATE TABLE IF NOT EXISTS documents
      (collection TEXT NOT NULL, id TEXT NOT NULL, body TEXT NOT NULL, PRIMARY KEY (collection, id)) WITHOUT ROWID`)
  }

  collection<T extends Entity>(name: string): Collection<T> {
    let collection = this.collections.get(name)
    if (!collection) {
      const rows = this.database.prepare('SELECT body FROM documents WHERE collection = ?').all(name)
      const stored = (rows as { body: string }[]).map((row) => JSON.parse(row.body) as T)
      collection = new Collection<T>(name, stored.sort(byId), (changed, id) => this.noteChange(changed, id))
      this.collections.set(name, collection)
    }
    return collection
  }

  close() {
    this.write()
    this.database.close()
  }

  /** All changes of one turn are written in one transaction. */
  private noteChange(collection: string, id: Entity['id']) {
    const ids = this.unwritten.get(collection) ?? new Set()
    this.unwritten.set(collection, ids.add(id))
    this.writing ??= setImmediate(() => this.write())
  }

  private write() {
    if (this.writing) clearImmediate(this.writing)
    this.writing = null
    if (!this.unwritten.size) return
    const put = this.database.prepare('INSERT OR REPLACE INTO documents (collection, id, body) VALUES (?, ?, ?)')
    const drop = this.database.prepare('DELETE FROM documents WHERE collection = ? AND id = ?')
    this.database.transaction(() => {
      for (const [name, ids] of this.unwritten) {
        for (const id of ids) {
          const record = this.collections.get(name)?.get(id)
          if (record) put.run(name, String(id), JSON.stringify(record))
          else drop.run(name, String(id))
        }
      }
    })()
    this.unwritten.clear()
  }
}

const byId = (one: Entity, other: Entity) =>
  typeof one.id === 'number' && typeof other.id === 'number'
    ? one.id - other.id
    : String(one.id) < String(other.id)
      ? -1
      : 1
