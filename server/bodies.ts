import type { RouteShorthandOptions } from 'fastify'
import { type Static, type TProperties, type TSchema, Type } from 'typebox'
import { refuse } from './answers'
import type { Wish } from './rules'

const deepest = 40
const longest = 500_000

/** The limits for whatever clients send, also where no route declares its own. */
export function checkSize<Body>(sent: Body, depth = 0): Body {
  if (depth > deepest) refuse(400)
  if (typeof sent === 'string' && sent.length > longest) refuse(413, { error: 'REFUSED_TOO_LONG' })
  if (sent && typeof sent === 'object') for (const inner of Object.values(sent)) checkSize(inner, depth + 1)
  return sent
}

/** The type of a body, for functions that read it: `Sent<typeof form>`. */
export type Sent<Members extends TProperties> = { [Name in keyof Members]?: Static<Members[Name]> }
const recordOf = (properties: TProperties) => ({ type: ['object', 'null'], properties, additionalProperties: false })

/**
 * Option of a route: what it takes from the body. Other members don't arrive, numbers and switches may be written as
 * text, and whatever isn't named may be missing or null. It can be joined with another option, such as `needs`.
 */
export const takes = <Members extends TProperties>(members: Members, { config }: RouteShorthandOptions = {}) => ({
  config,
  schema: { body: Type.Unsafe<Sent<Members>>({ ...recordOf(members), type: 'object' }) },
})

export const Text = (maxLength: number) => Type.Unsafe<string | null>({ type: ['string', 'null'], maxLength })
export const Figure = Type.Unsafe<number | null>({ type: ['number', 'null'] })
export const Flag = Type.Unsafe<boolean | null>({ type: ['boolean', 'null'] })

/** A record within the body. */
export const Fields = <Members extends TProperties>(members: Members) =>
  Type.Unsafe<Sent<Members> | null>(recordOf(members))
export const List = <Item extends TSchema>(items: Item, maxItems = 1000) =>
  Type.Unsafe<NonNullable<Static<Item>>[] | null>({ type: ['array', 'null'], items, maxItems })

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
  items?: Shape
  properties?: Record<string, Shape>
}

/** Passes each id in a body to `read`, and leaves it there as a number. */
export function readReferences(shape: Shape, sent: unknown, read: (to: Reference, id: number | null) => void): unknown {
  if (shape.reference) {
    const given = sent && typeof sent === 'object' ? (sent as { id?: unknown }).id : sent
    const id = Number(given) || null
    read(shape.reference, id)
    return given === undefined ? given : id
  }
  if (shape.items && Array.isArray(sent)) return sent.map((item) => readReferences(shape.items!, item, read))
  if (!shape.properties) return sent
  const record = (sent ?? {}) as Record<string, unknown>
  for (const [name, inner] of Object.entries(shape.properties)) {
    const value = readReferences(inner, record[name], read)
    if (value !== undefined) record[name] = value
  }
  return sent
}
