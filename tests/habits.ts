import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import { dateText } from '../server/dates'
import { demoAccounts } from '../server/demo/people'
import type { Live } from '../server/live'
import { clock } from './clock'
import { takeAnswer, takeEvent } from './interface/owed'

type Members = Record<string, unknown>

interface Habit {
  /** It has the switch HAS_WRITE_IDS, and those of members that came later (server/README.md). */
  knowsWriteIds?: boolean
  /** It tells more than any server has to. */
  tellsAll?: boolean
  /** Changes each value within an answer or a live event, the innermost first. What becomes undefined is left out. */
  change?: (value: unknown, name: string) => unknown
  /** Gives another answer. */
  answer?: (answer: unknown, request: FastifyRequest) => unknown
  /** Answers in place of the server, which never gets the request. */
  instead?: (
    request: FastifyRequest,
  ) => { status: number; body: string | object; retryAfter?: number; location?: string } | false
  /** The gateway before it gives these up at once. The server carries them out all the same, seconds later. */
  isLateWith?: (request: FastifyRequest) => boolean
  /** Changes how an answer leaves. */
  send?: (request: FastifyRequest, reply: FastifyReply) => void
}

const isObject = (value: unknown): value is Members => typeof value === 'object' && value !== null
const isEmpty = (value: unknown) => value === null || value === '' || (isObject(value) && !Object.keys(value).length)
/** Some are asked for their answer: which posts have been moved, or which slot one has got. */
const isSave = ({ method, url }: FastifyRequest) => ['PUT', 'PATCH'].includes(method) && !/move|slot\/token/.test(url)
/** People still get in. */
const isWrite = ({ method, url }: FastifyRequest) => method !== 'GET' && !/login|logout|history/.test(url)

const isNewText = ({ method, url }: FastifyRequest) =>
  method === 'POST' && /^\/api\/(posts|posts\/comments|channels\/\d+\/messages)(\?|$)/.test(url)

/** For habits that show only after a while. */
export const delay = 3000
function leaveNewest(value: unknown) {
  if (!Array.isArray(value)) return value
  const latest = dateText(new Date(clock.now() - delay))
  return value.filter((entry) => {
    const { created_at, content } = (isObject(entry) ? (entry.post ?? entry) : {}) as Members
    return !content || String(created_at) <= latest
  })
}

const maintenance = '<!doctype html><html lang="fr"><title>Maintenance</title><h1>De retour à midi</h1></html>'
export const refusal = 'Le contenu contient un mot interdit.'

const copy = (value: unknown) => value && JSON.parse(JSON.stringify(value))

/** By id and members: each record as it was first sent. */
const firstSent = new Map<string, unknown>()
function recall(record: unknown) {
  if (!isObject(record) || !('id' in record)) return record
  const key = [record.id, ...Object.keys(record)].join()
  if (!firstSent.has(key)) firstSent.set(key, structuredClone(record))
  return firstSent.get(key)
}

const refusedOnce = new Set<string>()
/** Pictures and the journey's own requests get through. */
const isFirstRead = ({ method, url, headers }: FastifyRequest) =>
  method === 'GET' &&
  url.startsWith('/api/') &&
  headers['sec-fetch-dest'] === 'empty' &&
  refusedOnce.size < refusedOnce.add(url).size

/** The person or comment after the first one has been deleted. */
const leaveGap = (entries: unknown[]) => Object.fromEntries(entries.map((entry, index) => [index && index + 1, entry]))

/** Who somebody is, and how the platform is set up. */
const isOfStart = (url: string) => /configs|settings|user\/information|translations|login|token/.test(url)
const leaveIds = (value: unknown) =>
  Array.isArray(value)
    ? value.map((entry, index) => (index % 2 && isObject(entry) && 'id' in entry ? { id: entry.id } : entry))
    : value

/** The people who can sign in here still exist. */
const isGone = (value: unknown) => isObject(value) && 'first_name' in value && Number(value.id) > demoAccounts.length

const isName = (value: unknown, name: string) =>
  /^(name|title|custom_name|full_name|first_?name|last_?name)$/i.test(name) &&
  typeof value === 'string' &&
  /^\p{Lu}.*\p{Ll}/u.test(value)

/** By cookie: how many requests of the client each session has served since it was renewed. */
const served = new Map<string, number>()
const mostServed = 20

function hasRunOut({ url, headers, routeOptions }: FastifyRequest) {
  const { cookie, 'sec-fetch-dest': asker } = headers
  if (!cookie || asker !== 'empty' || !url.startsWith('/api/')) return false
  if (/\/(token\/refresh|login_check)(\?|$)/.test(url)) return (served.delete(cookie), false)
  const count = (served.get(cookie) ?? 0) + 1
  served.set(cookie, count)
  return count > mostServed && !routeOptions.config.open
}

/** By address: how often a picture of this journey was asked for. */
const checks = new Map<string, number>()
function isChecked({ url, headers }: FastifyRequest) {
  if (headers['sec-fetch-dest'] !== 'image' || !/download\/attachments/.test(url)) return false
  checks.set(url, (checks.get(url) ?? 0) + 1)
  return checks.get(url)! <= 2
}

/** One host has two names, which browsers take for two. */
const toStore = ({ url, headers }: FastifyRequest) => `http://${headers.host?.replace('localhost', '127.0.0.1')}${url}`

/**
 * Without any, a journey's server is what most customers have: it sends and takes what `./interface` names, and nothing
 * else. These say what others, and the proxies before them, do.
 */
const habits = {
  /** It keeps its answers to writes, and compares what decisions rest on. */
  ids: { knowsWriteIds: true },
  /** The local server as `npm start` runs it: it knows ids, and tells more than any has to. */
  local: { knowsWriteIds: true, tellsAll: true },
  /** Whoever has written or liked something no longer exists. */
  deleted: { change: (value, name) => (name === 'user' && isGone(value) ? null : value) },
  /** Lists with gaps are records, and empty records are lists. */
  gaps: {
    change(value) {
      if (Array.isArray(value)) return value.length && value.every(isObject) ? leaveGap(value) : value
      return isObject(value) && isEmpty(value) ? [] : value
    },
  },
  /** Numbers and switches are written as a database holds them. */
  texts: {
    change(value) {
      if (typeof value === 'boolean') return Number(value)
      return typeof value === 'number' ? String(value) : value
    },
  },
  /** Empty members are left out. */
  empty: { change: (value, name) => (name && isEmpty(value) ? undefined : value) },
  /** Every other record of a list has lost all but its id. */
  bare: {
    answer: (answer, { method, url }) =>
      method === 'GET' && url.startsWith('/api/') && !isOfStart(url) ? changeAll(copy(answer), leaveIds) : answer,
  },
  /** Half of the records are of kinds that came after this client, and have states and icons to match. */
  newer: {
    change(value) {
      if (!isObject(value) || Array.isArray(value) || Number(value.id) % 2 === 0) return value
      for (const name of ['type', 'status', 'icon', 'shape'])
        if (typeof value[name] === 'string' && !/^\d+$/.test(value[name])) value[name] = 'hologram'
      return value
    },
  },
  /** People, places and files have names of a hundred letters without a blank. */
  long: { change: (value, name) => (isName(value, name) ? `${value}${'abcdefghij'.repeat(10)}`.slice(0, 100) : value) },
  /** A save is answered with "ok" alone. */
  ok: { answer: (answer, request) => (isSave(request) ? 'ok' : answer) },
  /** A save is answered with the record as it was before. */
  old: {
    change: (value) => (recall(value), value),
    answer: (answer, request) => (isSave(request) ? recall(answer) : answer),
  },
  /** It reads from a copy of its database that has come to a halt: each read is answered as it was the first time. */
  halted: {
    answer: (answer, { method, url }) =>
      method === 'GET' ? (recall({ id: url, answer: copy(answer) }) as Members).answer : answer,
  },
  /** The gateway before it soon gives up a new text. The server has it seconds later. */
  late: { isLateWith: isNewText },
  /** It keeps texts in its own way: trimmed, and with each "'" as "&#039;". */
  escapes: {
    change: (value, name) =>
      name === 'content' && typeof value === 'string' ? value.replaceAll("'", '&#039;').trim() : value,
  },
  /** What was written shows in its reads only seconds later. */
  lags: {
    answer: (answer, { method }) => (method === 'GET' ? changeAll(copy(answer), leaveNewest) : answer),
  },
  /** In place of an answer to a write comes a page, as if all were well. */
  page: { instead: (request) => isWrite(request) && { status: 200, body: maintenance } },
  /** Its sessions are short, and can be renewed. */
  brief: { instead: (request) => hasRunOut(request) && { status: 401, body: { message: 'Expired JWT Token' } } },
  /** Writes are refused with status 200: only the answer says so. */
  errors: { instead: (request) => isWrite(request) && { status: 200, body: { error: refusal } } },
  /** It has no time for a read that it hasn't heard before: half of these refusals say when it will. */
  busy: {
    instead: (request) =>
      isFirstRead(request) &&
      (request.url.length % 2 ? { status: 429, body: 'Too Many Requests', retryAfter: 1 } : { status: 503, body: {} }),
  },
  /** Browsers may keep its answers for an hour. */
  kept: {
    send({ url, headers }, reply) {
      if (!url.startsWith('/api/') || headers['sec-fetch-dest'] !== 'empty') return
      const [now, soon] = [0, 3_600_000].map((time) => new Date(Date.now() + time).toUTCString())
      reply.removeHeader('cache-control').headers({ 'last-modified': now, expires: soon })
    },
  },
  /** It leads to a page when somebody has signed in or out, and also after a wrong password. */
  leads: {
    send({ url }, reply) {
      if (/login_check|logout/.test(url)) reply.code(302).header('location', '/favicon.svg')
    },
  },
  /** It checks new files first. Until then, it has none. */
  checks: { instead: (request) => isChecked(request) && { status: 404, body: { message: 'Not found' } } },
  /** Files lie in a store that anybody may read who has their address. */
  store: {
    send(request, reply) {
      reply.header('access-control-allow-origin', request.headers.host?.startsWith('127.') ? '*' : undefined)
      const isFile = request.url.startsWith('/api/download/attachments/') && request.url.includes('token=')
      if (isFile && request.headers.host?.startsWith('localhost')) reply.code(302).header('location', toStore(request))
    },
  },
  /** Before it stands a gateway with a sign-in of its own. */
  gateway: {
    instead: ({ url, headers }) =>
      !url.startsWith('/gateway') &&
      /gateway=shut/.test(headers.cookie ?? '') && { status: 302, body: '', location: '/gateway' },
  },
  /** Writes are refused in the server's own words. */
  refusals: {
    instead: (request) => isWrite(request) && { status: 422, body: { errors: { content: [refusal] } } },
  },
} satisfies Record<string, Habit>

export type HabitName = keyof typeof habits
export const findHabit = (name: HabitName | null): Habit => (name ? habits[name] : {})

/** Dates and the server's own records stay as they are: this returns a copy. */
function changeAll(value: unknown, change: NonNullable<Habit['change']>, name = ''): unknown {
  if (!isObject(value)) return change(value, name)
  if (typeof value.toJSON === 'function') return changeAll(value.toJSON(), change, name)
  if (Array.isArray(value))
    return change(
      value.map((entry) => changeAll(entry, change)),
      name,
    )
  const members = Object.entries(value).map(([key, member]) => [key, changeAll(member, change, key)])
  return change(Object.fromEntries(members.filter(([, member]) => member !== undefined)), name)
}

const pathOf = (url: string) => url.replace(/^\/api|\?.*/g, '')

/** Makes the server answer by this habit, to the browser and to the journey's own requests. */
export function answerBy(habit: Habit, pages: FastifyInstance) {
  const { change, answer, instead, isLateWith, send, knowsWriteIds, tellsAll } = habit
  checks.clear()
  firstSent.clear()
  refusedOnce.clear()
  served.clear()
  if (instead)
    pages.addHook('onRequest', async (request, reply) => {
      const { status, body, retryAfter, location } = instead(request) || {}
      if (status)
        return reply
          .code(status)
          .headers({ ...(retryAfter && { 'retry-after': retryAfter }), ...(location && { location }) })
          .type(typeof body === 'string' ? 'text/html' : 'application/json')
          .send(typeof body === 'string' ? body : JSON.stringify(body)) // a text is sent as it is
    })
  if (isLateWith)
    pages.addHook('preValidation', async (request, reply) => {
      const { method, url, body, headers } = request
      const { 'content-length': _, 'sec-fetch-dest': asker, ...others } = headers
      if (!asker || !isLateWith(request)) return
      const carryOut = () => pages.inject({ method: method as 'POST', url, headers: others, payload: body as object })
      setTimeout(() => carryOut().catch(() => {}), delay) // the journey may be over
      return reply.code(504).type('text/html').send('<html><h1>504 Gateway Time-out</h1></html>')
    })
  if (send) pages.addHook('onSend', async (request, reply) => send(request, reply))
  pages.addHook('preSerialization', async (request, reply, payload) => {
    if (reply.statusCode >= 300) return payload
    const { method, url } = request
    const owed =
      tellsAll || !url.startsWith('/api/') ? payload : takeAnswer(method, pathOf(url), payload, knowsWriteIds)
    const changed = change ? changeAll(owed, change) : owed
    return answer ? answer(changed, request) : changed
  })
}

export function tellBy({ change, tellsAll }: Habit, live: Live) {
  const { adapter } = live.io.of('/')
  const send = adapter.broadcast
  adapter.broadcast = ({ data: [event, payload], ...packet }, options) => {
    const owed = tellsAll ? payload : takeEvent(event, payload)
    const told = change ? changeAll(owed, change) : owed
    if (told !== undefined) send.call(adapter, { ...packet, data: [event, told] }, options)
  }
}
