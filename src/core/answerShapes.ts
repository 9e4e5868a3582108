/**
 * The server's answers, made true before anybody sees them. A shape stands beside its record's type, and names only the
 * members that matter, each by its kind:
 *
 *   export const badgeShape = shape<Badge>({ id, points: number, locked: flag, owner: person, levels: list(levelShape) })
 *
 * - What is absent becomes an empty text, list or map, or a person without a name. Where `null` means something
 *   ("nobody has answered yet"), write `maybe(person)` or leave the member out. Absent numbers and switches stay
 *   absent; `count` is 0.
 * - A record without its `id`, or without a member that is `needed(…)`, is left out of its list, and comes back with the
 *   next save (`withUnread`). A list of which nothing can be read fails, and with it the record that needs it.
 * - Ids, switches named `is_…`, `has_…`, `can_…`, `must_…`, `allow_…`, `force_…` or `disable_…`, and colours whose name
 *   says that they are some, need no shape. Any other colour has one in `core/pictures`.
 * - A live event: `Sockets.on('post_message', reading(messageShape, (message) => …))`, and likewise for `Dispatcher`.
 * - The answer to a save: `savedRecord(Http.put(…), sent, badgeShape)`.
 */
import { withoutHeaps, withoutTurns } from './accents'
import type { UserRef } from './user/records'

const textIds = /((?:["_]i|[a-z]I)d": ?)"([1-9]\d{0,14})"/g
const textSwitches =
  /(["_](?:is|has|can|must|allow|disable|force)[_A-Z]\w{0,60}": ?)(?:"?([01])"?(?=[,}\s])|"(true|false)")/g

const colors = /("(?:color|[a-z-][\w-]{0,60}(?:[_-]c|C)olor)[\w-]{0,60}": ?)"((?:[^"\\]|\\.)+)"/g

/** Whether a colour is no more than that: names, figures, and functions that load nothing, as `url()` does. */
export const isPlainColor = (value: string) =>
  /^(?:[\w#.,%/ )+-]|(?:rgba?|hsla?|hwb|lab|lch|color|mix|dark|var|calc)\()*$/i.test(value)

/** Of a heap of marks, some servers escape all, and others only the joiners. */
const escapes = /(?:\\u[\da-f]{4}[\u0300-\uffff]*){10}/i

/** Only names: whoever writes a text in two directions may need such signs. */
const readName = (member: string, value: unknown) =>
  typeof value === 'string' && /(?<!hard_)(?:name|title|label)$/i.test(member) ? withoutTurns(value) : value

/**
 * Some servers write ids as texts, and switches as texts or numbers. Where the name alone tells what a member is, it is
 * made true wherever an answer is parsed, which takes a millisecond for thousands of records.
 */
export const parseRecords = (text: string) =>
  JSON.parse(
    withoutHeaps(escapes.test(text) ? JSON.stringify(JSON.parse(text)) : text)
      .replace(textIds, '$1$2')
      .replace(textSwitches, (_, name, digit, word) => name + (word ?? digit === '1'))
      .replace(colors, (whole, name, value) => (isPlainColor(value.replaceAll('\\/', '/')) ? whole : `${name}""`)),
    /[\u202a-\u202e\u2066-\u2069]|\\u20(?:2[a-e]|6[6-9])/i.test(text) ? readName : undefined,
  )

/** Converts ids in data that is already parsed. */
export const readRecords = <Data>(data: Data): Data => data && parseRecords(JSON.stringify(data))

/**
 * What the client relies on in a part of an answer. Servers leave empty members out, write numbers and switches as
 * texts, or name people who no longer exist: reading makes the answer true, in place, and screens can trust it.
 */
export interface Shape<Value> {
  /** Returns nothing for what can't be read. */
  read: (value: unknown) => Value | undefined
  /** Stands in for what is absent or can't be read. Without it, an absent member stays absent. */
  blank?: (absent?: null) => Value
  /** The record around it can't be read without it. */
  isNeeded?: boolean
}

type Kind<Value> = Value extends boolean
  ? boolean
  : Value extends number
    ? number
    : Value extends string
      ? string
      : Value extends (infer Entry)[]
        ? Kind<Entry>[]
        : Value

/** Only members that the client relies on need to be named, each with a shape of its own kind. */
type Members<Type> = { [Name in keyof Type]?: Shape<Kind<NonNullable<Type[Name]>>> }

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

const isEmpty = (value: unknown) =>
  value === undefined || value === '' || (typeof value === 'object' && !Object.keys(value ?? {}).length)

export const number: Shape<number> = {
  read(value) {
    if (typeof value === 'number') return value
    const isNumber = typeof value === 'boolean' || (typeof value === 'string' && value.trim() !== '')
    return isNumber && !isNaN(Number(value)) ? Number(value) : undefined
  },
}

/** Zero, where the server leaves it out. */
export const count: Shape<number> = { ...number, blank: () => 0 }

const switches: Record<string, boolean | undefined> = { true: true, 1: true, false: false, 0: false, '': false }
export const flag: Shape<boolean> = { read: (value) => switches[String(value)] }

export const text: Shape<string> = {
  read: (value) => (typeof value === 'object' ? undefined : String(value)),
  blank: () => '',
}

/** Keeps what is null or absent, for lists, texts and people that needn't be there. */
export const maybe = <Value>({ read }: Shape<Value>): Shape<Value> => ({ read, blank: (absent) => absent as Value })

/** The record around it can't be read without this one. */
export const needed = <Value>(shape: Shape<Value>): Shape<Value> => ({ ...shape, isNeeded: true })
export const id = needed(number)

/** Somebody who no longer exists: a person without a name. */
const nobody = (): UserRef => ({ id: 0 })
export const person: Shape<UserRef> = {
  read(value) {
    if (!isRecord(value)) return undefined
    value.id = number.read(value.id) ?? 0
    staff.read(value.employee)
    return value as unknown as UserRef
  },
  blank: nobody,
}

/** Lists with gaps arrive as records whose names are positions, and some rows under names of their own. */
const toList = (value: unknown) => {
  if (Array.isArray(value)) return value as unknown[]
  if (!isRecord(value)) return undefined
  const entries = Object.values(value)
  return entries.every(isRecord) || Object.keys(value).every((name) => /^\d+$/.test(name)) ? entries : undefined
}

/** By list or map: its entries that can't be read. */
const unread = new WeakMap<object, object>()

/** How many came, for lists that end with a short page: also those that can't be read. */
export const countSent = (entries: object[]) => entries.length + Object.keys(unread.get(entries) ?? []).length

/** Like `map`, for whoever counts them later. */
export function mapSent<Entry, Made>(entries: Entry[], make: (entry: Entry) => Made) {
  const made = entries.map(make)
  if (unread.has(entries)) unread.set(made, unread.get(entries)!)
  return made
}

/** Leaves out the entries that can't be read. Where none can, the whole list can't. */
export const list = <Entry>(entry: Shape<Entry>): Shape<Entry[]> => ({
  read(value) {
    const entries = toList(value)
    if (!entries) return undefined
    const left: unknown[] = []
    let length = 0
    for (const each of entries) {
      if (each === null) continue
      const own = entry.read(each)
      if (own === undefined) left.push(each)
      else entries[length++] = own
    }
    if (left.length && !length) return undefined
    entries.length = length
    if (left.length) unread.set(entries, left)
    return entries as Entry[]
  },
  blank: () => [],
})

/** The points of a curve: each one's place says what it belongs to, so that one without a value keeps it. */
export const curve = <Value>({ read, blank }: Shape<Value>): Shape<Value[]> => ({
  read: (value) => toList(value)?.map((each) => (each === null ? undefined : read(each)) ?? (blank?.(null) as Value)),
  blank: () => [],
})

/** A list that this answer may not hold at all. */
export const listIfSent = <Entry>(entry: Shape<Entry>): Shape<Entry[]> => ({
  ...list(entry),
  blank: (absent) => (absent === null ? [] : (undefined as unknown as Entry[])),
})

const texts = listIfSent(text)
/** What a field offers. Forms may hold lines that nobody has filled in. */
export const choices: Shape<string[]> = {
  ...texts,
  read: (value) => texts.read(value)?.filter((choice) => choice.trim()),
}

/** The same for lists whose entries are right as they are. */
export const records: Shape<never[]> = listIfSent({ read: (record) => record as never })

/** Records under their ids or names, read like a list. Some servers write an empty one as a list. */
export const mapById = <Entry>(entry: Shape<Entry>): Shape<Record<string, Entry>> => ({
  read(value) {
    if (typeof value !== 'object' || value === null) return undefined
    const entries = (Array.isArray(value) ? { ...value } : value) as Record<string, Entry>
    const names = Object.keys(entries)
    const gone = names.filter((name) => {
      const own = entries[name] === null ? undefined : entry.read(entries[name])
      if (own !== undefined) entries[name] = own
      return own === undefined
    })
    const left = Object.fromEntries(gone.map((name) => [name, entries[name]]).filter(([, value]) => value !== null))
    if (!isEmpty(left) && gone.length === names.length) return undefined
    for (const name of gone) delete entries[name]
    if (!isEmpty(left)) unread.set(entries, left)
    return entries
  },
  blank: () => ({}),
})

/** A record, by its type. It stands beside that type. `base` is the shape of what the record begins with. */
export function shape<Type extends object>(members: Members<NoInfer<Type>>, base?: Shape<Partial<Type>>): Shape<Type> {
  const shapes = Object.entries(members) as [string, Shape<unknown>][]
  return {
    read(record) {
      if (!isRecord(record)) return undefined
      let isWhole = !base || base.read(record) !== undefined
      for (const [name, { read, blank, isNeeded }] of shapes) {
        const value = record[name]
        const isAbsent = value === undefined || value === null
        const known = isAbsent ? undefined : read(value)
        const own = known ?? (isAbsent ? blank?.(value as null) : isNeeded ? undefined : (blank?.(null) ?? null))
        if (isNeeded && (own === undefined || own === null)) isWhole = false
        else if (own !== value && own !== undefined) record[name] = own
        const left = known === undefined ? value : unread.get(known as object)
        if (!isEmpty(left)) record.$$unread = { ...(record.$$unread as object), [name]: left }
      }
      return isWhole ? (record as Type) : undefined
    },
  }
}

/** A record as it is sent: with what came in it and couldn't be read, so that no save takes that away. */
export function withUnread(record: unknown) {
  if (!isRecord(record) || !record.$$unread) return record
  const join = (own: unknown, left: unknown) => {
    if (isEmpty(own)) return left
    if (Array.isArray(own)) return [...own, ...(toList(left) ?? [])]
    return isRecord(own) && isRecord(left) ? { ...left, ...own } : own
  }
  const joined = Object.entries(record.$$unread).map(([name, left]) => [name, join(record[name], left)])
  return { ...record, ...Object.fromEntries(joined) }
}

/** Where somebody works. */
export const staff = shape<{ levels?: never[] }>({ levels: records })

/** For what may be null or can't be read at all. */
export function readAs<Data>({ read, blank }: Shape<Data>, data: unknown): Data {
  const isAbsent = data === undefined || data === null
  const own = isAbsent ? blank?.(data as null) : read(data)
  if (own === undefined) throw new Error('This answer can’t be read')
  return own
}

/** For live events: `Sockets.on('post_message', reading(message, (sent) => …))`. Nobody hears one that can't be read. */
export const reading =
  <Data>({ read }: Shape<Data>, hear: (data: Data) => unknown) =>
  (data: unknown) => {
    const own = read(data)
    if (own !== undefined) hear(own)
  }

const isSame = (one: unknown, other: unknown) => JSON.stringify(one ?? null) === JSON.stringify(other ?? null)

/**
 * The record that a save has stored. Some servers answer only "ok", {} or its id: then it is as it was sent, and a new
 * one may still lack its id. Others answer with the record as it was `before`: what was changed counts all the same.
 */
export async function savedRecord<Data>(answer: Promise<Data>, sent: object, shape?: Shape<Data>, before = sent) {
  const { $$write: _press, ...known } = sent as Record<string, unknown> // the press isn't a part of it
  const former: typeof known = { ...before } // others may change the record until the answer is there
  const data = await answer
  const { id, ...came } = Object(data) as Record<string, unknown>
  const names = Object.keys(known)
  const isPart = names.some((name) => name in came && typeof came[name] === typeof known[name])
  const saved = (isPart ? data : { ...known, ...(id !== undefined && { id }) }) as typeof known
  const changed = names.filter((name) => !isSame(known[name], former[name]))
  if (isPart && changed.every((name) => isSame(saved[name], former[name])))
    for (const name of changed) saved[name] = known[name]
  return shape?.read(saved) ?? (saved as Data)
}
