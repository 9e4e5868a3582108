import { reactive, toRaw } from 'vue'
import { User } from '@/core/user/user'

type Entry = { id: number }

interface Options<Kind> {
  /** Tells what else an answer may hold; that passes by. */
  isOther?: (record: Kind) => boolean
  /** Members that the client keeps on a record. They stay when the server sends none. */
  own?: (keyof Kind)[]
  /** Lists of records that belong to this one: each of them stays the same object, too. */
  lists?: (keyof Kind)[]
}

let time = 0
/** For each record, the time of the request whose answer it holds, or of the last change made here. */
const knownSince = new WeakMap<object, number>()

/** From now on nothing that was asked for before counts for the record; while somebody changes it, nothing at all. */
export const noteChange = (record: object, isRunning = false) =>
  void knownSince.set(toRaw(record), isRunning ? Infinity : ++time)

/**
 * Records of one kind, each of them one object however often the server names it. Every answer changes that object in
 * place, so whoever shows it follows. A record that nobody holds any more is forgotten.
 */
export class Registry<Kind extends Entry> {
  private known = new Map<number, WeakRef<Kind>>()
  private readonly forgotten = new FinalizationRegistry<number>((id) => this.find(id) ?? this.known.delete(id))

  constructor(private readonly options: Options<Kind> = {}) {
    User.onPersonChange(() => (this.known = new Map()))
  }

  find(id: number | string) {
    const record = this.known.get(Number(id))?.deref()
    return record && (reactive(record) as Kind)
  }

  /** The test sees the plain record: thousands of them take no time. */
  filter(test: (record: Kind) => boolean) {
    const records = [...this.known.values()].map((reference) => reference.deref())
    return records.filter((record) => record && test(record)).map((record) => reactive(record!) as Kind)
  }

  /** Called as the request goes; resolves with the one object of each record. The answer has to tell all of it. */
  async keep(answer: Promise<Kind[]>): Promise<Kind[]> {
    const { known } = this
    const { isOther } = this.options
    const askedAt = ++time
    return (await answer).map((record) => {
      // What was asked for the person before is none of this one's.
      const isForeign = known !== this.known || isOther?.(record)
      return isForeign ? (reactive(record) as Kind) : this.merge(record, askedAt)
    })
  }

  private merge(fresh: Kind, askedAt: number) {
    const id = (fresh.id = Number(fresh.id))
    const own = this.find(id)
    if (own) {
      renew(own, fresh, askedAt, this.options)
      return own
    }
    this.known.set(id, new WeakRef(fresh))
    this.forgotten.register(fresh, id)
    knownSince.set(fresh, askedAt)
    return reactive(fresh) as Kind
  }
}

const isSame = (one: unknown, other: unknown) => one === other || JSON.stringify(one) === JSON.stringify(other)

/** Writes only what has changed, so that only that is drawn anew. */
function renew<Kind extends object>(
  record: Kind,
  fresh: Kind,
  askedAt: number,
  { own = [], lists = [] }: Options<Kind> = {},
) {
  const known = toRaw(record) // ten times faster to read
  if (askedAt < (knownSince.get(known) ?? 0)) return
  knownSince.set(known, askedAt)
  for (const name of lists) if (name in fresh) fresh[name] = renewAll(record[name], fresh[name], askedAt)
  for (const name of Object.keys(fresh) as (keyof Kind)[])
    if (!isSame(known[name], fresh[name])) record[name] = fresh[name]
  for (const name of Object.keys(known) as (keyof Kind)[])
    if (!(name in fresh) && !own.includes(name)) delete record[name]
}

/** The list as it is now, with the objects that it had. */
function renewAll<List>(known: List, fresh: List, askedAt: number): List {
  if (!Array.isArray(known) || !Array.isArray(fresh)) return fresh
  const objects = new Map<number, Entry>(known.map((entry: Entry) => [Number(entry.id), entry]))
  return fresh.map((entry: Entry) => {
    const own = objects.get(Number(entry.id))
    if (!own) return entry
    renew(own, entry, askedAt)
    return toRaw(own)
  }) as List
}
