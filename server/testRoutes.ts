import type { FastifyInstance } from 'fastify'
import type { Server } from './server'

interface Answer {
  method?: string
  path: string
  /** Without a status, the connection is closed, as if the network were lost. */
  status?: number
  /** A text is sent unchanged, so that tests can send invalid JSON. */
  body?: unknown
  times?: number
}

/** Lets browser tests send a live event, or replace the next answers of an address. */
export function addTestRoutes(pages: FastifyInstance, { live, people }: Server) {
  const answers: Answer[] = []

  pages.addHook('onRequest', async (request, reply) => {
    const path = request.url.split('?')[0]
    const answer = answers.find(
      ({ method, path: meant }) => [meant, `/api${meant}`].includes(path) && (!method || method === request.method),
    )
    if (!answer) return
    answer.times = (answer.times ?? 1) - 1
    if (answer.times <= 0) answers.splice(answers.indexOf(answer), 1)
    if (!answer.status) {
      reply.hijack()
      request.raw.socket.destroy()
      return
    }
    const body = typeof answer.body === 'string' ? answer.body : JSON.stringify(answer.body ?? {})
    return reply.code(answer.status).type('application/json').send(body)
  })

  // The next journey asks another server at the same address, which browsers would not do within the hour.
  pages.addHook('onSend', async (request, reply) => {
    if (request.url.startsWith('/api/') && `${reply.getHeader('cache-control')}`.includes('max-age'))
      reply.header('cache-control', 'no-store')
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
