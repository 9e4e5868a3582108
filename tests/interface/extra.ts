import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import { findIn, isObject, readForm } from './owed'
import { passedOver, requests, sent } from './requests'

function readRequest(form: string) {
  const [body, query = ''] = form.split('?')
  const members = body.replace(/(?<=^|\s)\w+/g, (name) => sent[name as keyof typeof sent] ?? name)
  return { takeBody: readForm(`{${members}}`), query: query.split(/\s+/), isRecord: /(^|\s)[A-Z]/.test(members) }
}
const findRequest = findIn(requests, readRequest)
const nothing = readRequest('')

interface Lost {
  /** Where it stood: "steps[].isOpen". */
  path: string
  name: string
}
function findLost(value: unknown, taken: unknown, place = ''): Lost[] {
  if (value === taken || !isObject(value) || !isObject(taken)) return []
  return Object.entries(value).flatMap(([name, member]) => {
    const path = Array.isArray(value) ? `${place}[]` : place ? `${place}.${name}` : name
    if (name in taken) return findLost(member, taken[name], path)
    return /^\d+$/.test(name) ? [] : [{ path, name }] // a list with gaps goes back as it came
  })
}

function addNames(value: unknown, names: Set<string>) {
  if (!isObject(value)) return
  for (const [name, member] of Object.entries(value)) {
    if (!Array.isArray(value)) names.add(name)
    addNames(member, names)
  }
}

interface Taken {
  /** It knows ids of writes, and what stands behind "+". */
  knowsWriteIds?: boolean
  /** It has told more than `answers` names, and takes that again: records go back whole. */
  tellsAll?: boolean
}

/**
 * Tells of members that the client sends, and that tests/interface/requests.ts doesn't name. Journeys' own requests may
 * hold what they like.
 */
export function watchRequests(
  pages: FastifyInstance,
  { knowsWriteIds, tellsAll }: Taken,
  tell: (extra: string, request: FastifyRequest, reply: FastifyReply) => unknown,
) {
  const answered = new Set(passedOver.split(/\s+/))
  if (tellsAll)
    pages.addHook('preSerialization', async (_request, _reply, payload) => {
      addNames(payload, answered)
      return payload
    })
  pages.addHook('preValidation', async (request, reply) => {
    const { method, url, query, body, headers } = request
    if (!url.startsWith('/api/') || !headers['sec-fetch-dest']) return
    const address = `${method} ${url.replace(/^\/api|\?.*/g, '')}`
    const form = findRequest(address) ?? nothing
    const known = form.query.filter((name) => knowsWriteIds || !name.startsWith('+'))
    const names = [...known.map((name) => name.replace('+', '')), 'token', ...(knowsWriteIds ? ['write', 'seen'] : [])]
    const inAddress = Object.keys(query as object).filter((name) => !names.includes(name.replace(/\[.*/, '')))
    const inBody = findLost(body, form.takeBody(body, knowsWriteIds)).filter(
      ({ path, name }) => (path === name && !form.isRecord) || !answered.has(name),
    )
    const extra = new Set([...inAddress.map((name) => `?${name}`), ...inBody.map(({ path }) => path)])
    if (extra.size) return tell([...extra].join(' '), request, reply)
  })
}
