import { copyRecord } from '@/services/copyRecord'
import { repeatMoves } from '@/services/repeatMoves'

type Fields = Record<string, unknown>
type Entry = (Fields & { id?: number | string }) | number | string

/** What somebody has changed in a record, field by field. */
export interface Changes {
  before: Fields
  after: Fields
}

/**
 * Decides which value wins when somebody else has changed the same field. For entries of a list the key is a path:
 * "files/12/name".
 */
type Settle = (key: string, theirs: unknown, own: unknown) => unknown

/** Leaves out members that only the client uses, such as whether an entry is open. */
const counts = (key: string) => key !== 'edit' && !key.startsWith('$$')
const isRecord = (value: unknown): value is Fields => typeof value === 'object' && !!value && !Array.isArray(value)
/** The same for values that mean the same, however the server writes them. */
export const toText = (value: unknown) =>
  JSON.stringify(value ?? null, (key, member) => {
    if (!counts(key)) return undefined
    // Members are sorted, since the server may send them in another order.
    return isRecord(member) ? Object.fromEntries(Object.entries(member).sort(([a], [b]) => (a < b ? -1 : 1))) : member
  })

const pick = (record: Fields, keys: string[]) => Object.fromEntries(keys.map((key) => [key, record[key] ?? null]))

/** The differences between two versions of a record, or null. */
export function findChanges(before: object, after: object): Changes | null {
  const [was, is] = [before as Fields, after as Fields]
  const keys = Object.keys({ ...was, ...is }).filter(counts)
  const changed = keys.filter((key) => was[key] !== is[key] && toText(was[key]) !== toText(is[key]))
  return changed.length ? { before: pick(was, changed), after: pick(is, changed) } : null
}

const idOf = (entry: Entry) => (typeof entry === 'object' ? entry.id : entry)
/** Finds the entry with the same id. Lists can hold thousands. */
function findIn(list: Entry[]) {
  const entries = new Map(list.toReversed().map((entry) => [String(idOf(entry)), entry])) // the first one counts
  return (entry: Entry) => (idOf(entry) ? entries.get(String(idOf(entry))) : undefined)
}

/** An emptied field may be stored as "". */
const orNull = (value: unknown) => (value === '' ? null : value)
/** Two records with the same id are the same person or file, even if one has fewer details. */
const isSame = (one: unknown, other: unknown) =>
  isRecord(one) && isRecord(other) && one.id && other.id
    ? `${one.id}` === `${other.id}`
    : toText(orNull(one)) === toText(orNull(other))

/** Applies a person's changes to the current record. What others have added, changed or removed in a list is kept. */
export function applyChanges<Model extends object>(
  model: Model,
  { before, after }: Changes,
  settle: Settle = (_key, _theirs, own) => own,
): Model {
  const merge = (key: string, changed: unknown) => {
    const [now, was] = [(model as Fields)[key], before[key]]
    const values = [now, was, changed]
    // Servers leave out empty lists.
    if (values.some(Array.isArray) && values.every((value) => Array.isArray(value) || !value)) {
      const [nowList, wasList, changedList] = values.map((value) => (value || []) as Entry[])
      // Nobody else has changed the list: the person's version counts, including its order.
      if (toText(nowList) === toText(wasList)) return changed
      // Without ids, entries can't be matched, so one of the two lists must win as a whole.
      if ([...nowList, ...wasList].some((entry) => typeof entry === 'object' && !entry?.id))
        return toText(nowList) === toText(changedList) ? changed : settle(key, now, changed)
      const settleEntry =
        (entry: Entry): Settle =>
        (name, ...values) =>
          settle(`${key}/${idOf(entry)}/${name}`, ...values)
      return mergeLists(nowList, wasList, changedList, settleEntry)
    }
    if (isSame(now, was) || isSame(now, changed)) return changed
    return joinMembers(now, was, changed) ?? settle(key, now, changed)
  }
  return { ...model, ...Object.fromEntries(Object.entries(after).map(([key, value]) => [key, merge(key, value)])) }
}

/**
 * Merges changes within one field, such as the texts of two languages. Returns null if both have changed the same
 * member.
 */
function joinMembers(now: unknown, was: unknown, changed: unknown) {
  if (![now, was, changed].every((value) => isRecord(value) && !value.id)) return null
  const changes = findChanges(was as Fields, changed as Fields)
  let isDisputed = false
  const joined = applyChanges(now as Fields, changes!, (_key, _theirs, own) => {
    isDisputed = true
    return own
  })
  return isDisputed ? null : joined
}

function mergeLists(now: Entry[], was: Entry[], changed: Entry[], settleEntry: (entry: Entry) => Settle) {
  const [findKnown, findOwn] = [findIn(was), findIn(changed)]
  const kept = now.flatMap<Entry>((entry) => {
    const [known, own] = [findKnown(entry), findOwn(entry)]
    if (!own) return known ? [] : [entry]
    // Added by an earlier save, whose answer was lost.
    if (!known) return [isRecord(entry) && isRecord(own) ? { ...entry, ...own } : entry]
    const changes = isRecord(known) && isRecord(own) && findChanges(known, own)
    return [changes ? applyChanges(entry as Fields, changes, settleEntry(entry)) : entry]
  })
  const findKept = findIn(kept)
  const own = changed.flatMap<Entry>((entry) => findKept(entry) ?? (findKnown(entry) ? [] : entry))
  const known = was.flatMap((entry) => findKept(entry) ?? [])
  return isReordered(was, changed) ? repeatMoves(known, own, kept) : insert(own, kept)
}

function isReordered(was: Entry[], changed: Entry[]) {
  const findKnown = findIn(was)
  const indexes = new Map(was.map((entry, index) => [entry, index] as const).toReversed())
  const found = changed.flatMap((entry) => indexes.get(findKnown(entry)!) ?? [])
  return found.some((position, index) => index > 0 && position < found[index - 1])
}

/** Puts the entries that the other list lacks before those that follow them in their own. */
function insert(entries: Entry[], others: Entry[]) {
  const known = new Set(others)
  const before = new Map<Entry | undefined, Entry[]>()
  let waiting: Entry[] = []
  const putBefore = (next?: Entry) => {
    before.set(next, [...(before.get(next) ?? []), ...waiting])
    waiting = []
  }
  for (const entry of entries) {
    if (known.has(entry)) putBefore(entry)
    else waiting.push(entry)
  }
  putBefore()
  const placed = others.flatMap((entry) => {
    const all = [...(before.get(entry) ?? []), entry]
    before.delete(entry)
    return all
  })
  return [...placed, ...before.get(undefined)!]
}

/**
 * Returns the current record with and without the person's changes, so that they can go on editing, or null when all of
 * them are stored by now. If others have changed the same fields, `original` holds the values from before the person's
 * own changes.
 */
export function resumeChanges<Model extends object>(now: Model, { before, after }: Changes) {
  const left = findChanges(pick(now as Fields, Object.keys(after)), after)
  if (!left) return null
  const fields = Object.keys(left.after)
  const [was, is] = [pick(before, fields), pick(after, fields)]
  return {
    original: applyChanges(copyRecord(now), { before: is, after: was }),
    model: applyChanges(copyRecord(now), { before: was, after: is }),
  }
}
