import type { FastifyInstance, FastifyRequest } from 'fastify'
import type { Server } from './server'

interface Answer {
  method?: string
  path: string
  /** Without a status, the connection is closed, as if the network were lost. */
  status?: number
  /** The request is carried out, and only its own answer is lost. */
  isStored?: boolean
  /** A text is sent unchanged, so that tests can send invalid JSON. */
  body?: unknown
  times?: number
}

/** Lets browser tests send a live event, or replace the next answers of an address. */
export function addTestRoutes(pages: FastifyInstance, { live, people }: Server) {
  const answers: Answer[] = []

  const take = ({ url, method }: FastifyRequest, isStored: boolean) => {
    const path = url.split('?')[0]
    const answer = answers.find(
      ({ path: meant, ...one }) =>
        [meant, `/api${meant}`].includes(path) &&
        (!one.method || one.method === method) &&
        Boolean(one.isStored) === isStored,
    )
    if (!answer) return
    answer.times = (answer.times ?? 1) - 1
    if (answer.times <= 0) answers.splice(answers.indexOf(answer), 1)
    return answer
  }
  pages.addHook('onRequest', async (request, reply) => {
    const answer = take(request, false)
    if (!answer) return
    if (!answer.status) {
      reply.hijack()
      request.raw.socket.destroy()
      return
    }
    const body = typeof answer.body === 'string' ? answer.body : JSON.stringify(answer.body ?? {})
    return reply.code(answer.status).type('application/json').send(body)
  })
  pages.addHook('onSend', async (request, _reply, payload) => {
    if (take(request, true)) request.raw.socket.destroy()
    return payload
  })

  // The next journey asks another server at the same address.
  pages.addHook('onSend', async (request, reply) => {
    if (request.url.startsWith('/api/')) reply.header('cache-control', 'no-store')
  })

  pages.post<{ Body: Answer }>('/test/answer', ({ body }) => {
    answers.push({ ...body, method: body.method?.toUpperCase() })
  })

  pages.post<{ Body: { username: string; topic?: string; event?: string; notification: unknown } }>(
    '/test/notify',
    ({ body: { username, topic, event, notification } }, reply) => {
      const person = people.byName(username)
      if (!person) return reply.code(404).send({ message: 'Not found' })
      if (event) live.sendToUser(person.id, event, notification)
      else live.notify([person.id], topic ?? '', notification)
      return {}
    },
  )
}
