import type { FastifyInstance, FastifyRequest } from 'fastify'
import { toChecksum } from '../src/core/checksum'
import { lifetime } from '../src/services/drafts/lifetime'
import { refuse } from './answers'
import { day, hour } from './dates'
import type { Store } from './store'

/** What the server has answered to a write. */
interface KeptAnswer {
  id: string
  at: number
  status: number
  json: string
}

declare module 'fastify' {
  interface FastifyRequest {
    /** The write that this request carries out. */
    write: { id: string; isKept: boolean; end: () => void } | null
  }
}

interface Query {
  write?: string
  seen?: string
}

/**
 * Each press has an id: sent again, it is carried out once and gets the same answer. When that is lost, GET
 * /writes/:write tells what became of it. README.md says what any server with the switch HAS_WRITE_IDS does.
 *
 * A window asks as long as it keeps drafts: `lifetime` holds for both.
 */
export function answerOnce(api: FastifyInstance, store: Store, clock: () => number) {
  const answers = store.shelf<KeptAnswer>('answers')
  const keep = (answer: Omit<KeptAnswer, 'at'>) => answers.insert({ ...answer, at: clock() })
  /** Whoever asks may lose the answer again: their time begins anew. */
  const find = (id: string) => {
    const known = answers.get(id)
    if (known) keep(known)
    return known
  }
  // A day more, as clocks differ.
  const forgetOld = () => answers.removeBefore(clock() - lifetime - day)
  forgetOld()
  const timer = setInterval(forgetOld, hour).unref()
  api.addHook('onClose', async () => clearInterval(timer))
  const running = new Map<string, Promise<void>>()
  /** Answers hold what was private: whoever assists somebody gets only those to what they have sent themselves. */
  const toKey = ({ sender }: FastifyRequest, id: string) => `${sender?.id ?? 0}:${id}`

  api.decorateRequest('write', null)
  api.addHook('preValidation', async (request, reply) => {
    const { write } = request.query as Query
    if (typeof write !== 'string') return
    const [writer] = write.split('.')
    // Somebody else has signed in in another window of that browser.
    if (request.visitor && writer !== '0' && writer !== String(request.visitor.id))
      refuse(409, { error: 'UI_OTHER_PERSON' })
    const id = toKey(request, write)
    await running.get(id)
    const known = find(id)
    if (known) return reply.code(known.status).type('application/json; charset=utf-8').send(known.json)
    let end = () => {}
    running.set(id, new Promise<void>((resolve) => (end = resolve)))
    request.write = { id, isKept: true, end: () => (running.delete(id), end()) }
  })
  api.addHook('preSerialization', async ({ write }, { statusCode: status }, data) => {
    // After a refusal, the same request may succeed later.
    if (write?.isKept && status < 400) keep({ id: write.id, status, json: JSON.stringify(data) })
    return data
  })
  api.addHook('onSend', async ({ write }, _reply, payload) => {
    write?.end()
    return payload
  })

  api.get<{ Params: { write: string } }>('/writes/:write', { config: { open: true } }, async (request) => {
    const { write } = request.params
    if (!request.visitor && !write.startsWith('0.')) refuse(401)
    const id = toKey(request, write)
    await running.get(id)
    const { status, json } = find(id) ?? refuse(404, { found: null })
    return { found: { status, data: JSON.parse(json) } }
  })
}

/**
 * Refuses a decision about a record that is in another state than the sender has seen. Other clients don't tell what
 * they saw: they decide as before.
 */
export function checkSeen(query: unknown, state: unknown) {
  const { seen } = query as Query
  if (seen !== undefined && seen !== toChecksum(state)) refuse(409, { error: 'UI_CHANGED_MEANWHILE' })
}
