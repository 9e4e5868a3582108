import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import { findIn, isObject, readForm } from './owed'
import { passedOver, requests, sent } from './requests'

function readRequest(form: string) {
  const [body, query = ''] = form.split('?')
  const members = body.replace(/(?<=^|\s)\w+/g, (name) => sent[name as keyof typeof sent] ?? name)
  return { takeBody: readForm(`{${members}}`), query: query.split(/\s+/), isRecord: /(^|\s)[A-Z]/.test(members) }
}
const findNamed = findIn(requests, (form) => readRequest(form.replace(/\+\w+/g, '')))
const findKnown = findIn(requests, (form) => readRequest(form.replaceAll('+', '')))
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
    return name in taken ? findLost(member, taken[name], path) : [{ path, name }]
  })
}

function addNames(value: unknown, names: Set<string>) {
  if (!isObject(value)) return
  for (const [name, member] of Object.entries(value)) {
    if (!Array.isArray(value)) names.add(name)
    addNames(member, names)
  }
}

/**
 * Tells of members that the client sends, and that tests/interface/requests.ts doesn't name. Journeys' own requests may
 * hold what they like. Records go back whole, so a server takes in them whatever it has answered itself, except a
 * "strict" one. One that "knows more" also takes ids of writes, and what stands behind "+".
 */
export function watchRequests(
  pages: FastifyInstance,
  kind: 'strict' | 'plain' | 'knows more',
  tell: (extra: string, request: FastifyRequest, reply: FastifyReply) => unknown,
) {
  const knowsMore = kind === 'knows more'
  const answered = new Set(passedOver.split(/\s+/))
  if (kind !== 'strict')
    pages.addHook('preSerialization', async (_request, _reply, payload) => {
      addNames(payload, answered)
      return payload
    })
  pages.addHook('preValidation', async (request, reply) => {
    const { method, url, query, body, headers } = request
    if (!url.startsWith('/api/') || !headers['sec-fetch-dest']) return
    const address = `${method} ${url.replace(/^\/api|\?.*/g, '')}`
    const form = (knowsMore ? findKnown : findNamed)(address) ?? nothing
    const names = [...form.query, 'token', ...(knowsMore ? ['write', 'seen'] : [])]
    const inAddress = Object.keys(query as object).filter((name) => !names.includes(name.replace(/\[.*/, '')))
    const inBody = findLost(body, form.takeBody(body)).filter(
      ({ path, name }) => (path === name && !form.isRecord) || !answered.has(name),
    )
    const extra = new Set([...inAddress.map((name) => `?${name}`), ...inBody.map(({ path }) => path)])
    if (extra.size) return tell([...extra].join(' '), request, reply)
  })
}
