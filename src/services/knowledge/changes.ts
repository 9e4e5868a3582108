type Fields = Record<string, unknown>
type Entry = Fields & { id?: number | string }

/** What somebody has changed in a record, field by field. */
export interface Changes {
  before: Fields
  after: Fields
}

/** Whether an entry lies open makes no difference. */
const counts = (key: string) => key !== 'edit' && !key.startsWith('$$')
const toText = (value: unknown) => JSON.stringify(value ?? null, (key, member) => (counts(key) ? member : undefined))

/** Nothing when they are alike. */
export function findChanges(before: object, after: object): Changes | null {
  const [was, is] = [before as Fields, after as Fields]
  const keys = Object.keys({ ...was, ...is }).filter(counts)
  const changed = keys.filter((key) => toText(was[key]) !== toText(is[key]))
  const pick = (record: Fields) => Object.fromEntries(changed.map((key) => [key, record[key] ?? null]))
  return changed.length ? { before: pick(was), after: pick(is) } : null
}

const isList = (value: unknown): value is Entry[] =>
  Array.isArray(value) && value.every((entry) => typeof entry === 'object' && entry !== null)
const findIn = (list: Entry[], { id }: Entry) => list.find((entry) => id && String(entry.id) === String(id))

/** Puts them into the record as it is by now. What others have added to a list, changed or taken out of it stays so. */
export function applyChanges<Model extends object>(model: Model, { before, after }: Changes): Model {
  const merge = (key: string, changed: unknown) => {
    const [now, was] = [(model as Fields)[key], before[key]]
    return isList(now) && isList(was) && isList(changed) ? mergeLists(now, was, changed) : changed
  }
  return { ...model, ...Object.fromEntries(Object.entries(after).map(([key, value]) => [key, merge(key, value)])) }
}

function mergeLists(now: Entry[], was: Entry[], changed: Entry[]) {
  const kept = now.flatMap((entry) => {
    const [known, own] = [findIn(was, entry), findIn(changed, entry)]
    if (!known || !own) return known ? [] : [entry]
    const changes = findChanges(known, own)
    return [changes ? applyChanges(entry, changes) : entry]
  })
  return [...kept, ...changed.filter((entry) => !findIn(was, entry) && !findIn(now, entry))]
}
