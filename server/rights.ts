import type { FastifyInstance, FastifyRequest, RouteShorthandOptions } from 'fastify'
import { allowed } from './answers'
import { readReferences } from './bodies'
import type { Person } from './records/people'
import { defineRules, type Kind, type Rules, type Wish } from './rules'
import type { Server } from './server'

type KindName = keyof Rules
type RecordOf<Name extends KindName> = NonNullable<ReturnType<Rules[Name]['find']>>

type KindOf<Wanted extends Wish> = Wanted extends `${string} ${infer Name extends KindName}` ? Name : never

/**
 * For each place of a request that holds the id of a record, what the route does with that record. A place is the name
 * of a parameter in the address, or "body.name" or "query.name"; with "?" behind it, it may be empty. It can also hold a
 * list of ids.
 */
type Needs = Record<string, Wish>

declare module 'fastify' {
  interface FastifyContextConfig {
    needs?: Needs
  }
  interface FastifyRequest {
    /** The records that the route needs, by their kind. Of two of one kind, the first. */
    named: { [Name in KindName]: RecordOf<Name> }
    /** For ids that lie deeper in a body, or come from a record: `need('read post', id)`. */
    need: Need
  }
}

/** Option of a route whose address or body names records. It can be joined with another option, such as `download`. */
export const needs = (wanted: Needs, { config }: RouteShorthandOptions = {}): RouteShorthandOptions => ({
  config: { ...config, needs: wanted },
})

/** Returns the record if the person may do this with it. Otherwise ends the request with 404 or 403. */
type Need = <Wanted extends Wish>(wish: Wanted, id: unknown) => RecordOf<KindOf<Wanted>>

type Sent = Record<string, unknown> | undefined

function idsAt(request: FastifyRequest, member: string): unknown[] {
  const isOptional = member.endsWith('?')
  const [first, second] = member.replace('?', '').split('.')
  const value = second
    ? (request[first as 'body' | 'query'] as Sent)?.[second]
    : (request.params as Record<string, unknown>)[first]
  const ids = [value].flat().map((one) => (one && typeof one === 'object' ? (one as { id: unknown }).id : one))
  return isOptional ? ids.filter(Boolean) : ids
}

/** Checks the rights on the records that a request names. Returns a function that finds routes which declare none. */
export function checkRights(api: FastifyInstance, server: Server) {
  const kinds = defineRules(server) as unknown as Record<string, Kind<unknown, string>>
  const find = (wish: Wish, id: unknown, person: Person) => {
    const [verb, name] = wish.split(' ')
    const isNumber = typeof id === 'string' && /^\d+$/.test(id)
    const record = kinds[name].find((isNumber ? Number(id) : id) as number)
    return allowed(record, (one) => kinds[name].rules[verb](one, person))
  }

  const forgotten = new Set<string>()
  api.decorateRequest('named')
  api.decorateRequest('need')
  api.addHook('onRoute', ({ method, url, config }) => {
    if (method === 'HEAD') return
    const ids = [...url.matchAll(/:(id\b|\w+Id(?=\())/g)].map(([, name]) => name)
    if (ids.some((name) => !config?.needs?.[name] && !config?.needs?.[`${name}?`])) forgotten.add(`${method} ${url}`)
  })
  api.addHook('preHandler', async (request) => {
    const named: Record<string, unknown> = {}
    const need = (wish: Wish, id: unknown) => find(wish, id, request.visitor!)
    for (const [member, wish] of Object.entries(request.routeOptions.config.needs ?? {}))
      for (const id of idsAt(request, member)) {
        const record = need(wish, id) // checked for each, also for the second of a kind
        named[wish.split(' ')[1]] ??= record
      }
    readReferences(request.routeOptions.schema?.body ?? {}, request.body, ({ wish, as }, id) => {
      const [, name] = wish.split(' ')
      if (as === 'reference' ? !id || !kinds[name].find(id) : as === 'known' && !id) return
      const record = need(wish, id)
      if (as !== 'reference') named[name] ??= record
    })
    request.named = named as FastifyRequest['named']
    request.need = need as Need
  })
  return () => [...forgotten]
}
