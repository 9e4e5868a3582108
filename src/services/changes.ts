import { copyRecord } from '@/services/copy'

type Fields = Record<string, unknown>
type Entry = (Fields & { id?: number | string }) | number | string

/** What somebody has changed in a record, field by field. */
export interface Changes {
  before: Fields
  after: Fields
}

/** Decides about a field that somebody else has changed as well. Within a list its key is a path: "files/12/name". */
export type Settle = (key: string, theirs: unknown, own: unknown) => unknown

/** Whether an entry lies open makes no difference. */
const counts = (key: string) => key !== 'edit' && !key.startsWith('$$')
const isRecord = (value: unknown): value is Fields => typeof value === 'object' && !!value && !Array.isArray(value)
const toText = (value: unknown) =>
  JSON.stringify(value ?? null, (key, member) => {
    if (!counts(key)) return undefined
    // What was stored meanwhile has its members in another order.
    return isRecord(member) ? Object.fromEntries(Object.entries(member).sort(([a], [b]) => (a < b ? -1 : 1))) : member
  })

/** Nothing when they are alike. */
export function findChanges(before: object, after: object): Changes | null {
  const [was, is] = [before as Fields, after as Fields]
  const keys = Object.keys({ ...was, ...is }).filter(counts)
  const changed = keys.filter((key) => toText(was[key]) !== toText(is[key]))
  const pick = (record: Fields) => Object.fromEntries(changed.map((key) => [key, record[key] ?? null]))
  return changed.length ? { before: pick(was), after: pick(is) } : null
}

const idOf = (entry: Entry) => (typeof entry === 'object' ? entry.id : entry)
const findIn = (list: Entry[], entry: Entry) =>
  list.find((each) => idOf(entry) && String(idOf(each)) === String(idOf(entry)))

/** A person or file is the same whatever else is told of it. */
const isSame = (one: unknown, other: unknown) =>
  isRecord(one) && isRecord(other) && one.id && other.id ? `${one.id}` === `${other.id}` : toText(one) === toText(other)

/** Puts them into the record as it is by now. What others have added to a list, changed or taken out of it stays so. */
export function applyChanges<Model extends object>(
  model: Model,
  { before, after }: Changes,
  settle: Settle = (_key, _theirs, own) => own,
): Model {
  const merge = (key: string, changed: unknown) => {
    const [now, was] = [(model as Fields)[key], before[key]]
    const values = [now, was, changed]
    // Servers leave out what is empty.
    if (values.some(Array.isArray) && values.every((value) => Array.isArray(value) || !value)) {
      const [nowList, wasList, changedList] = values.map((value) => (value || []) as Entry[])
      // Nobody else has touched it: the person's own order counts, too.
      if (toText(nowList) === toText(wasList)) return changed
      // Entries that nothing tells apart can't be joined one by one.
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

/** Joins changes within one field, such as the texts of two languages. */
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
  const kept = now.flatMap((entry) => {
    const [known, own] = [findIn(was, entry), findIn(changed, entry)]
    if (!known || !own) return known ? [] : [entry]
    const changes = isRecord(known) && isRecord(own) && findChanges(known, own)
    return [changes ? applyChanges(entry as Fields, changes, settleEntry(entry)) : entry]
  })
  return [...kept, ...changed.filter((entry) => !findIn(was, entry) && !findIn(now, entry))]
}

/**
 * What somebody goes on with: their changes in the record as it is by now, and the record without them. Where others
 * have changed the same, that still tells what they themselves had before them.
 */
export const resumeChanges = <Model extends object>(now: Model, { before, after }: Changes) => ({
  original: applyChanges(copyRecord(now), { before: after, after: before }),
  model: applyChanges(copyRecord(now), { before, after }),
})
