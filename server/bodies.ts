import type { RouteShorthandOptions } from 'fastify'
import { type Static, type TProperties, type TSchema, Type } from 'typebox'
import { longestLine } from './limits'
import type { Wish } from './rules'

/** The type of a body, for functions that read it: `Sent<typeof form>`. */
export type Sent<Members extends TProperties> = { [Name in keyof Members]?: Static<Members[Name]> }
const recordOf = (properties: TProperties) => ({ type: ['object', 'null'], properties, additionalProperties: false })

/**
 * Option of a route: what it takes from the body. Other members don't arrive, numbers and switches may be written as
 * text, and whatever isn't named may be missing or, lists apart, null. It can be joined with another option, such as `needs`.
 */
export const takes = <Members extends TProperties>(members: Members, { config }: RouteShorthandOptions = {}) => ({
  config,
  schema: { body: Type.Unsafe<Sent<Members>>({ ...recordOf(members), type: 'object' }) },
})

/** Several members of one kind: `...Each(Flag, 'push', 'pushed')`. */
export const Each = <Kind extends TSchema, Name extends string>(kind: Kind, ...names: Name[]) =>
  Object.fromEntries(names.map((name) => [name, kind])) as Record<Name, Kind>

/** What stands on one line: a name, a title, an address. */
export const Text = Type.Unsafe<string | null>({ type: ['string', 'null'], maxLength: longestLine })
/** As long as people like: only the whole body has a limit. */
export const LongText = Type.Unsafe<string | null>({ type: ['string', 'null'] })
/** A colour as styles write it. */
export const Colour = Type.Unsafe<string | null>({
  type: ['string', 'null'],
  pattern: '^(#[0-9a-fA-F]{3,8}|[a-zA-Z]*|(rgb|hsl)a?\\([0-9.,%/ a-z]*\\))$',
})
/** Formatted text. Pictures can be part of it. */
export const Html = LongText
export const Figure = Type.Unsafe<number | null>({ type: ['number', 'null'] })
export const AtLeast = (minimum: number) => Type.Unsafe<number | null>({ type: ['number', 'null'], minimum })
export const Flag = Type.Unsafe<boolean | null>({ type: ['boolean', 'null'] })

/** A text or a number, as clients write the ids of questions. */
export const Scalar = Type.Unsafe<string | number | null>({ type: ['number', 'string', 'null'] })
export const OneOf = <Value extends string | number>(...values: Value[]) =>
  Type.Unsafe<Value | null>({ type: [typeof values[0], 'null'], enum: [...values, null] })

type Plain = string | number | boolean | null
const plain = { type: ['number', 'string', 'boolean', 'null'] }
/** Whatever answers a question or fills a setting: one value, or several. */
export const Free = Type.Unsafe<Plain | Plain[] | Record<string, Plain>>({
  type: [...plain.type, 'object', 'array'],
  items: plain,
  additionalProperties: plain,
})

/** What only the client reads. The limits for all bodies hold for it. */
export const Anything = Type.Unsafe<unknown>({})

/** A record within the body. */
export const Fields = <Members extends TProperties>(members: Members) =>
  Type.Unsafe<Sent<Members> | null>(recordOf(members))
export function List<Item extends TSchema>(item: Item) {
  const { type = [], ...rest } = item as { type?: string[] }
  const items = { ...rest, ...(type.length && { type: type.filter((one) => one !== 'null') }) }
  return Type.Unsafe<NonNullable<Static<Item>>[]>({ type: ['array', 'null'], items, several: true })
}
/** A record whose members the form names, or a list with their numbers as places and null in the gaps. */
export const ByName = <Item extends TSchema>(item: Item) =>
  Type.Unsafe<Record<string, Static<Item>>>({
    type: ['object', 'array', 'null'],
    items: item,
    additionalProperties: item,
    several: true,
  })

// Ids, sent alone or within their record. The rule of `rules.ts` is asked wherever in the body they are.

interface Reference {
  wish: Wish
  as: 'subject' | 'known' | 'reference'
}
const referTo = (as: Reference['as']) => (wish: Wish) => Type.Unsafe<number | null>({ reference: { wish, as } })

/** The record that the request is about: without it, the answer is 404. The route gets it as `named.post`. */
export const Named = referTo('subject')
/** Likewise, but there may be none: a request with an id often changes a record, and one without makes a new one. */
export const Known = referTo('known')
/** A record to which the stored one refers. It may have been deleted meanwhile: no other ever gets its number. */
export const Id = referTo('reference')

interface Shape {
  reference?: Reference
  several?: boolean
  items?: Shape
  properties?: Record<string, Shape>
}

/** Passes each id in a body to `read`, and leaves it there as a number. Null is an empty list. */
export function readReferences(shape: Shape, sent: unknown, read: (to: Reference, id: number | null) => void): unknown {
  if (shape.reference) {
    const given = sent && typeof sent === 'object' ? (sent as { id?: unknown }).id : sent
    const id = Number(given) || null
    read(shape.reference, id)
    return sent === undefined ? sent : id
  }
  if (shape.several && sent !== undefined) {
    const entries = Object.entries(sent ?? []).map(([name, item]) => [name, readReferences(shape.items!, item, read)])
    if (!Array.isArray(sent ?? [])) return Object.fromEntries(entries)
    return entries.flatMap(([, item]) => (shape.items!.reference && item === null ? [] : [item]))
  }
  if (!shape.properties) return sent
  const record = (sent ?? {}) as Record<string, unknown>
  for (const [name, inner] of Object.entries(shape.properties)) {
    const value = readReferences(inner, record[name], read)
    if (value !== undefined) record[name] = value
  }
  return sent
}
