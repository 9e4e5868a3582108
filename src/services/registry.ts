import { reactive, toRaw } from 'vue'
import { mapSent } from '@/core/answerShapes'
import { Broadcast } from '@/core/dispatcher'
import { quietly } from '@/core/http'
import { toMoment } from '@/core/moments'
import { isFinal } from '@/core/refusals'
import { onPersonChange } from '@/core/user/person'
import { copyRecord } from './copyRecord'

type Entry = { id: number; updated_at?: string | null }

interface Options<Kind> {
  /** Asks for a record again, through a call of the service that keeps it. */
  load?: (record: Kind) => Promise<unknown>
  /** The record is gone, or closed to the person: lists leave it out. */
  drop?: (record: Kind) => void
  /** Whether the answer holds a record of another kind, which isn't registered. */
  isOther?: (record: Kind) => boolean
  /** Members that are kept when the server doesn't send them, such as those that only the client sets. */
  own?: (keyof Kind)[]
  /** Lists of records within the record. These records also stay the same objects. */
  lists?: (keyof Kind)[]
  /** Whether an answer holds an older version than the known one, and comes too late to count (`isOlderVersion`). */
  isOlder?: (fresh: Kind, known: Kind) => boolean
}

const longestLag = 3_600_000

/**
 * A server may read from a copy of its database, which lags behind what has just been written. An hour later, an older
 * version is one that somebody has restored.
 */
export function isOlderVersion(date?: string | null, known?: string | null) {
  if (!date || !known || date === known) return false
  const since = toMoment(known).valueOf()
  return toMoment(date).valueOf() < since && since > Date.now() - longestLag
}

/** Entries of a list, such as comments. */
const isOlderEntry = (fresh: Entry, known: Entry) => isOlderVersion(fresh.updated_at, known.updated_at)

/** So long after a change, a copy of the server's database may not know it, in ms. */
export const usualLag = 5000

let time = 0
/** For each record: when the request for its current content was sent. */
const readSince = new WeakMap<object, number>()
/** That, or when it was last changed here. */
const knownSince = new WeakMap<object, number>()

function noteReading(record: object, askedAt: number) {
  readSince.set(record, askedAt)
  knownSince.set(record, askedAt)
}

/** Live events may have been missed until then. */
let missedUntil = 0
Broadcast.addListener('socket:reconnected', () => void (missedUntil = ++time))

/** A moment to compare records with. */
export const getMoment = () => ++time
export const isReadSince = (record: object, moment: number) => (readSince.get(toRaw(record)) ?? time) >= moment

/** Whether it hasn't been read again since then. */
export const mayBeOutdated = (record: object) => !isReadSince(record, missedUntil)

/**
 * Ignores answers to requests that were sent before this change. With `isRunning`, all answers are ignored until the
 * change is done.
 */
export const ignoreOlderAnswers = (record: object, isRunning = false) =>
  void knownSince.set(toRaw(record), isRunning ? Infinity : ++time)

const changedAt = new WeakMap<object, number>()
/** For what the person does, and for comments that come and go: for a moment, the server may answer as if they hadn't. */
export const noteJustChanged = (record: object) => void changedAt.set(toRaw(record), performance.now())
export const isJustChanged = (record: object) =>
  performance.now() < (changedAt.get(toRaw(record)) ?? -Infinity) + usualLag

/**
 * For a record that no registry keeps, and that others change while it is shown. Call it when the request is sent, and what
 * it returns with the answer: that counts only for what hasn't been changed here since, and says whether it does.
 */
export function expectNews<Kind extends object>(record: Kind, options: Pick<Options<Kind>, 'lists'> = {}) {
  const askedAt = ++time
  return (fresh: Kind) => renew(record, fresh, askedAt, options)
}

const homes = new WeakMap<object, (record: never) => Promise<boolean>>()

/**
 * Loads a record again, after the server has refused something that the page still offered. Returns whether it is by now as
 * the server has it; nothing where no registry keeps it.
 */
export const renewRecord = (record: object) => homes.get(toRaw(record))?.(record as never)

/** The same while a choice about it is being sent, whose end is unclear. */
export function readStored(record: object) {
  ignoreOlderAnswers(record)
  return renewRecord(record)
}

/**
 * Makes sure that each record is one shared object. New answers change that object, so that all screens which show it
 * are updated. Records that nobody uses any more are removed.
 */
export class Registry<Kind extends Entry> {
  /** The greatest id that any of them had. */
  latestId = 0
  private known = new Map<number, WeakRef<Kind>>()
  private readonly forgotten = new FinalizationRegistry<number>((id) => this.find(id) ?? this.known.delete(id))

  constructor(private readonly options: Options<Kind> = {}) {
    onPersonChange(() => (this.known = new Map()))
  }

  find(id: number | string) {
    const record = this.known.get(Number(id))?.deref()
    return record && (reactive(record) as Kind)
  }

  /** The test gets plain records, which are much faster to read than reactive ones. */
  filter(test: (record: Kind) => boolean) {
    const records = [...this.known.values()].map((reference) => reference.deref())
    return records.filter((record) => record && test(record)).map((record) => reactive(record!) as Kind)
  }

  /**
   * Call it when the request is sent. Resolves with the shared object of each record. The answer must contain whole
   * records.
   */
  async keep(answer: Promise<Kind[]>): Promise<Kind[]> {
    const { known } = this
    const { isOther } = this.options
    const askedAt = ++time
    return mapSent(await answer, (record) => {
      // The answer was meant for another person, who was signed in before.
      const isForeign = known !== this.known || isOther?.(record)
      return isForeign ? (reactive(record) as Kind) : this.merge(record, askedAt)
    })
  }

  /**
   * The record as the server has it by now, for what is compared or joined with that. The shared object isn't: it passes over
   * an answer that was on its way while somebody did something with the record.
   */
  async read(answer: Promise<Kind>): Promise<Kind> {
    const [fresh, [own]] = await Promise.all([answer, this.keep(answer.then((record) => [copyRecord(record)]))])
    return this.options.isOlder?.(fresh, toRaw(own)) ? own : fresh
  }

  /** The shared object of a record that comes within another one. */
  share(fresh: Kind): Kind {
    return toRaw(this.merge(fresh, ++time))
  }

  private async renew(record: Kind, tries = 3): Promise<boolean> {
    const { load, drop } = this.options
    const answer = load?.(record) ?? Promise.resolve()
    const askedAt = time
    const isTold = await quietly(answer).then(
      () => true,
      (failure) => void (isFinal(failure) && drop?.(record)),
    )
    const since = knownSince.get(toRaw(record)) ?? 0
    // Something was done with it meanwhile, so it has passed over the answer.
    if (since > askedAt && since < Infinity && tries > 1) return this.renew(record, tries - 1)
    return Boolean(isTold) && since <= askedAt
  }

  private merge(fresh: Kind, askedAt: number) {
    const id = (fresh.id = Number(fresh.id))
    this.latestId = Math.max(this.latestId, id)
    const own = this.find(id)
    if (own) {
      renew(own, fresh, askedAt, this.options)
      return own
    }
    this.known.set(id, new WeakRef(fresh))
    homes.set(fresh, (record) => this.renew(record))
    this.forgotten.register(fresh, id)
    noteReading(fresh, askedAt)
    return reactive(fresh) as Kind
  }
}

/** Written out as texts, thousands of records would take a tenth of a second to compare. */
function isSame(one: unknown, other: unknown): boolean {
  if (one === other) return true
  if (!one || !other || typeof one !== 'object' || typeof other !== 'object') return false
  const [names, others] = [Object.keys(one), Object.keys(other)]
  const isAlike = names.length === others.length && Array.isArray(one) === Array.isArray(other)
  return isAlike && names.every((name) => isSame(one[name as never], other[name as never]))
}

/** Changes only the members that differ, so that only their parts of the screen are drawn again. Returns whether it counts. */
function renew<Kind extends object>(
  record: Kind,
  fresh: Kind,
  askedAt: number,
  { own = [], lists = [], isOlder }: Options<Kind> = {},
) {
  const known = toRaw(record) // reading the plain record is ten times faster
  if (askedAt < (knownSince.get(known) ?? 0) || isOlder?.(fresh, known)) return false
  noteReading(known, askedAt)
  for (const name of lists) if (name in fresh) fresh[name] = renewAll(record[name], fresh[name], askedAt)
  for (const name of Object.keys(fresh) as (keyof Kind)[])
    if (!isSame(known[name], fresh[name])) record[name] = fresh[name]
  for (const name of Object.keys(known) as (keyof Kind)[])
    if (!(name in fresh) && !own.includes(name)) delete record[name]
  return true
}

/** The new list, in which known entries keep their objects. */
function renewAll<List>(known: List, fresh: List, askedAt: number): List {
  if (!Array.isArray(known) || !Array.isArray(fresh)) return fresh
  const objects = new Map<number, Entry>(known.map((entry: Entry) => [Number(entry.id), entry]))
  return fresh.map((entry: Entry) => {
    const own = objects.get(Number(entry.id))
    if (!own) return entry
    renew(own, entry, askedAt, { isOlder: isOlderEntry })
    return toRaw(own)
  }) as List
}
