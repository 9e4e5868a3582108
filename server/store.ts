import { existsSync, mkdirSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'libsql'

export interface Entity {
  id: number | string
}

/** A record without an id gets the next number when it is inserted. */
export type New<T extends Entity> = Omit<T, 'id'> & { id?: T['id'] }

type Changed = (collection: string, id: Entity['id']) => void

type Follower<T extends Entity> = (id: T['id'] | null, before?: T) => void

/** Records by their common values, in the order of the collection. Each change costs as much as it concerns. */
class Groups<T extends Entity, Key> {
  /** Made when somebody first asks. */
  private lists: Map<Key, T[]> | null = null
  private readonly known = new Map<T['id'], { record: T; keys: Key[] }>()
  /** The lists that somebody has got since their last change. */
  private readonly given = new WeakSet<T[]>()

  constructor(
    private readonly keysOf: (record: T) => Key[],
    private readonly all: () => Iterable<T>,
  ) {}

  of(key: Key): T[] {
    if (!this.lists) {
      this.lists = new Map()
      for (const record of this.all()) this.add(record)
    }
    const list = this.lists.get(key)
    if (!list) return []
    this.given.add(list)
    return list
  }

  forget() {
    this.lists = null
    this.known.clear()
  }

  /** Takes in a record that has been added, changed or removed. */
  renew(id: T['id'], record: T | undefined) {
    if (!this.lists) return
    const before = this.known.get(id)
    if (!before) return record && this.add(record)
    const { keys } = before
    const now = record && this.read(record)
    // Its place among others isn't known.
    if (now && (now.length !== keys.length || now.some((key, index) => key !== keys[index]))) return this.forget()
    for (const key of keys) {
      const list = this.change(key)
      if (record === before.record) continue
      list.splice(list.indexOf(before.record), 1, ...(record ? [record] : []))
    }
    if (record) before.record = record
    else this.known.delete(id)
  }

  private read(record: T) {
    return [...new Set(this.keysOf(record))]
  }
  private add(record: T) {
    const keys = this.read(record)
    this.known.set(record.id, { record, keys })
    for (const key of keys) this.change(key).push(record)
  }
  private change(key: Key): T[] {
    let list = this.lists!.get(key)
    if (!list || this.given.delete(list)) this.lists!.set(key, (list = [...(list ?? [])]))
    return list
  }
}

/** Records are kept in memory and returned without copying. After changing one directly, call `update(id)`. */
export class Collection<T extends Entity> {
  private readonly kept = new Map<T['id'], T>()
  private changes = 0
  private readonly followers: Follower<T>[] = []
  private readonly groups: Pick<Groups<T, unknown>, 'renew' | 'forget'>[] = []

  constructor(
    private readonly name: string,
    /** Loads the stored records, when the first one is needed. */
    private load: (() => T[]) | null,
    private readonly changed: Changed,
    /** The highest number given so far. Nobody gets that of a deleted record, since others may still refer to it. */
    public last = 0,
  ) {}

  private get records() {
    this.open()
    return this.kept
  }
  private open() {
    const { load } = this
    this.load = null
    for (const record of load?.() ?? []) this.keep(record)
  }

  get size() {
    return this.records.size
  }

  /** Replaces all records. */
  restore(load: () => T[]) {
    this.kept.clear()
    this.load = load
    this.changes += 1
    for (const groups of this.groups) groups.forget()
    for (const hear of this.followers) hear(null)
  }

  /**
   * Calls the listener with the id of each record that is added, changed or removed, and with the members that it had
   * before; or with null when all are replaced.
   */
  follow(hear: Follower<T>) {
    this.followers.push(hear)
  }

  /** Increases with every change, so that cached results can be checked. */
  get version() {
    return this.changes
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

  /** Adds a record, or replaces the one with the same id. */
  insert(record: New<T>): T {
    this.open()
    const kept = { ...record, id: record.id ?? this.last + 1 } as T
    const before = this.kept.get(kept.id)
    this.keep(kept)
    this.noteChange(kept.id, before)
    return kept
  }

  update(id: T['id'], changes: Partial<T> = {}): T | undefined {
    const record = this.records.get(id)
    if (!record) return undefined
    const before = { ...record }
    Object.assign(record, changes, { id })
    this.noteChange(id, before)
    return record
  }

  remove(id: T['id']): boolean {
    const before = this.records.get(id)
    const removed = this.records.delete(id)
    if (removed) this.noteChange(id, before)
    return removed
  }

  removeWhere(matches: (record: T) => boolean): number {
    return this.filter(matches).filter((record) => this.remove(record.id)).length
  }

  /**
   * Finds records by a common value without searching all of them. After changing that value in a record, call
   * `update`. A list that somebody has got stays as it is: after a change there is another one.
   */
  groupedBy<Key>(keyOf: (record: T) => Key): (key: Key) => T[] {
    return this.indexedBy((record) => [keyOf(record)])
  }

  /** The same for records with several such values. */
  indexedBy<Key>(keysOf: (record: T) => Key[]): (key: Key) => T[] {
    const groups = new Groups(keysOf, () => this.records.values())
    this.groups.push(groups)
    return (key) => groups.of(key)
  }

  private noteChange(id: T['id'], before?: T) {
    this.changes += 1
    // First, since followers may look something up.
    for (const groups of this.groups) groups.renew(id, this.kept.get(id))
    for (const hear of this.followers) hear(id, before)
    this.changed(this.name, id)
  }

  private keep(record: T) {
    this.kept.set(record.id, record)
    if (typeof record.id === 'number') this.last = Math.max(this.last, record.id)
  }
}

type Dated = Entity & { at: number }

/** Records that hardly anybody asks for again. They lie on the disk, so that there can be many. */
export class Shelf<T extends Dated> {
  /** Not written yet; in a store without a disk, all of them. */
  private readonly held = new Map<T['id'], T>()

  constructor(
    private readonly disk: {
      read: (id: T['id']) => T | undefined
      write: (id: T['id']) => void
      removeBefore: (at: number) => void
    },
  ) {}

  get(id: T['id']): T | undefined {
    return this.held.get(id) ?? this.disk.read(id)
  }
  insert(record: T) {
    this.held.set(record.id, record)
    this.disk.write(record.id)
  }
  removeBefore(at: number) {
    for (const record of this.held.values()) if (record.at < at) this.held.delete(record.id)
    this.disk.removeBefore(at)
  }
  /** They are written by now. */
  release(ids: Iterable<T['id']>) {
    for (const id of ids) this.held.delete(id)
  }
}

export type Copy = [collection: string, records: string][]

/** Collections of JSON records in one SQLite file. Without a folder, they are lost when the server stops. */
export class Store {
  private database: Database.Database | null
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- each collection has its own record type
  private readonly collections = new Map<string, Collection<any>>()
  // eslint-disable-next-line @typescript-eslint/no-explicit-any -- the same
  private readonly shelves = new Map<string, Shelf<any>>()
  private readonly unwritten = new Map<string, Set<Entity['id']>>()
  private writing: NodeJS.Timeout | null = null

  constructor(private readonly folder?: string) {
    this.database = folder ? openDatabase(folder) : null
  }

  /** Whether the records are stored on the disk. */
  get isKept() {
    return Boolean(this.database)
  }

  collection<T extends Entity>(name: string): Collection<T> {
    let collection = this.collections.get(name)
    if (!collection) {
      const load = () => {
        const rows = this.database?.prepare('SELECT body FROM documents WHERE collection = ?').all(name) ?? []
        return (rows as { body: string }[]).map((row) => JSON.parse(row.body) as T).sort(byId)
      }
      const last = this.database?.prepare('SELECT body FROM documents WHERE collection = ? AND id = ?')
      const { body = 0 } = (last?.get(numbers, name) as { body: string } | undefined) ?? {}
      collection = new Collection<T>(name, load, (changed, id) => this.noteChange(changed, id), Number(body))
      this.collections.set(name, collection)
    }
    return collection
  }

  shelf<T extends Dated>(name: string): Shelf<T> {
    const date = "json_extract(body, '$.at')"
    const own = `collection = '${name}'`
    // Old ones are found without reading all others.
    this.database?.exec(`CREATE INDEX IF NOT EXISTS ${name}_by_date ON documents (${date}) WHERE ${own}`)
    const shelf = new Shelf<T>({
      read: (id) => {
        const found = this.database?.prepare(`SELECT body FROM documents WHERE ${own} AND id = ?`).get(String(id))
        return found ? (JSON.parse((found as { body: string }).body) as T) : undefined
      },
      write: (id) => this.noteChange(name, id),
      removeBefore: (at) => this.database?.prepare(`DELETE FROM documents WHERE ${own} AND ${date} < ?`).run(at),
    })
    this.shelves.set(name, shelf)
    return shelf
  }

  /** The names of all collections that have been used. */
  names() {
    return [...this.collections.keys()].sort()
  }

  /** All records as text, for `restore` in another store. */
  copy(): Copy {
    return [...this.collections].map(([name, collection]) => [name, JSON.stringify(collection.all())])
  }
  restore(copy: Copy) {
    for (const [name, records] of copy) this.collection(name).restore(() => JSON.parse(records))
  }

  close() {
    this.write()
    if (this.writing) clearTimeout(this.writing)
    this.database?.close()
  }

  /** All changes that are made together are written in one transaction. */
  private noteChange(collection: string, id: Entity['id']) {
    if (!this.database) return
    const ids = this.unwritten.get(collection) ?? new Set()
    this.unwritten.set(collection, ids.add(id))
    this.writing ??= setTimeout(() => this.write())
  }

  /** What can't be written, as when the disk is full, is tried again. */
  private write() {
    if (this.writing) clearTimeout(this.writing)
    this.writing = null
    try {
      this.writeAll()
    } catch (failure) {
      console.error('The records can’t be written', failure)
      this.writing = setTimeout(() => this.write(), second)
      this.reopen()
    }
  }

  /** A failed statement stays open, and would hold up all that follow. */
  private reopen() {
    try {
      const fresh = openDatabase(this.folder!)
      this.database!.close()
      this.database = fresh
    } catch {
      // The old connection still reads.
    }
  }

  private writeAll() {
    if (!this.database || !this.unwritten.size) return
    const put = this.database.prepare('INSERT OR REPLACE INTO documents (collection, id, body) VALUES (?, ?, ?)')
    const drop = this.database.prepare('DELETE FROM documents WHERE collection = ? AND id = ?')
    this.database.transaction(() => {
      for (const [name, ids] of this.unwritten) {
        const collection = this.collections.get(name)
        for (const id of ids) {
          const record = (collection ?? this.shelves.get(name))!.get(id)
          if (record) put.run(name, String(id), JSON.stringify(record))
          else drop.run(name, String(id))
          if (!record && id === collection?.last) put.run(numbers, name, String(id))
        }
      }
    })()
    for (const [name, ids] of this.unwritten) this.shelves.get(name)?.release(ids)
    this.unwritten.clear()
  }
}

const second = 1000
/** Where the highest numbers of deleted records are kept. */
const numbers = 'last_numbers'

const getFile = (folder: string) => join(folder, 'quorvel.db')

function openDatabase(folder: string) {
  mkdirSync(folder, { recursive: true })
  const database = new Database(getFile(folder))
  database.exec('PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL')
  database.exec(`CREATE TABLE IF NOT EXISTS documents
    (collection TEXT NOT NULL, id TEXT NOT NULL, body TEXT NOT NULL, PRIMARY KEY (collection, id)) WITHOUT ROWID`)
  return database
}

/** Whether a server has the records of this folder open. */
export function isInUse(folder: string) {
  if (!existsSync(getFile(folder))) return false
  const database = new Database(getFile(folder))
  try {
    database.exec('PRAGMA journal_mode = DELETE') // refused while anybody else has them open
    return false
  } catch (failure) {
    return (failure as { code?: string }).code === 'SQLITE_BUSY'
  } finally {
    database.close()
  }
}

const byId = (one: Entity, other: Entity) =>
  typeof one.id === 'number' && typeof other.id === 'number'
    ? one.id - other.id
    : String(one.id) < String(other.id)
      ? -1
      : 1
