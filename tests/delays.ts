/**
 * `DELAY=500 SEED=1 npm run journeys -- tests/chat.journey.ts` holds back whatever the server sends to browsers, each by up
 * to 500 ms: files, answers and live events arrive in another order with each seed, and in the same one with the same.
 */
import { createHash } from 'node:crypto'
import { setTimeout as wait } from 'node:timers/promises'
import type { FastifyInstance } from 'fastify'
import type { Live } from '../server/live'

const longest = Number(process.env.DELAY ?? 0)
const seed = process.env.SEED ?? ''

/** Each answer has a time of its own, whatever else is asked for in between. */
function createDelays() {
  const counts = new Map<string, number>()
  return (name: string) => {
    const count = (counts.get(name) ?? 0) + 1
    counts.set(name, count)
    const chance = createHash('md5').update(`${seed} ${name} ${count}`).digest().readUInt32LE() / 2 ** 32
    return Math.round(chance * longest)
  }
}

/** The journey's own requests don't wait. */
export function holdAnswersBack(pages: FastifyInstance) {
  if (!longest) return
  const delayOf = createDelays()
  // A window that has loaded the client before would have its files at once: it has to ask whether they are the same.
  pages.addHook('onRequest', async ({ url, headers }, reply) => {
    if (headers['if-none-match'] === `"${url}"`) return reply.code(304).send()
  })
  pages.addHook('onSend', async ({ method, url, headers }, reply) => {
    if (url.startsWith('/assets/')) reply.headers({ 'cache-control': 'no-cache', etag: `"${url}"` })
    if (headers['sec-fetch-dest']) await wait(delayOf(`${method} ${url.replace(/\bwrite=[^&]*/, '')}`))
  })
}

interface Connection {
  write: (...packet: unknown[]) => unknown
  close: (discards?: boolean) => void
}

/** What a connection brings stays in its order. */
export function holdEventsBack({ io }: Live) {
  if (!longest) return
  const delayOf = createDelays()
  io.engine.on('connection', (connection: Connection) => {
    const [write, close] = [connection.write.bind(connection), connection.close.bind(connection)]
    let last = Promise.resolve()
    connection.write = (...packet) => {
      const due = wait(delayOf('event'))
      last = last.then(() => due).then(() => void write(...packet))
      return connection
    }
    connection.close = (discards) => void (discards ? close(discards) : last.then(() => close()))
  })
}
