import type { FastifyReply } from 'fastify'
import type { Person } from '../records/people'
import { defineRoutes, needs, open, refuse } from '../requests'
import type { Connection } from '../session'

interface LoginBody {
  _username?: string
  _password?: string
}

interface SsoBody {
  access_token?: string
  code?: string
}

/** Signing in and out. */
export default defineRoutes(({ api, store, sessions, people, now }) => {
  const connections = store.collection<Connection>('connections')

  function signIn(reply: FastifyReply, person: Person | null | undefined, byLink = false): Person {
    if (!person) refuse(401, { message: 'Bad credentials' })
    if (!person.enabled) refuse(401, { message: 'Account is disabled.' })
    sessions.start(reply, person, byLink)
    return person
  }

  api.post<{ Body: LoginBody }>('/login_check', open, async ({ body }, reply) => {
    const person = people.byName(String(body._username ?? ''))
    if (!(await sessions.isPassword(person, body._password))) refuse(401, { message: 'Bad credentials' })
    if (person!.enabled && sessions.mustChangePassword(person!)) refuse(403, { message: 'NEED_TO_CHANGE_PASSWORD' })
    return { refresh_token: sessions.createToken('refresh', signIn(reply, person)) }
  })

  api.post<{ Body: SsoBody }>('/login/sso/token', open, ({ body }, reply) => {
    const person = signIn(reply, sessions.useToken('identity', body.access_token || body.code))
    return { token: sessions.createToken('connection', person) }
  })

  api.post<{ Body: { refresh_token?: string } }>('/token/refresh', open, ({ body }, reply) => {
    const person = sessions.useToken('refresh', body.refresh_token)
    if (!person) {
      sessions.dropCookie(reply)
      refuse(401)
    }
    return { refresh_token: sessions.createToken('refresh', signIn(reply, person)) }
  })

  api.post<{ Body: Partial<Connection> }>('/users/login/history', open, (request) => {
    const { body, sender } = request
    if (!sender) return refuse(sessions.hasCookie(request) ? 401 : 418)
    const { is_mobile = false, application_version, mobile_os } = body
    connections.insert({ personId: sender.id, at: now(), is_mobile, application_version, mobile_os })
    return {}
  })

  api.get<{ Querystring: { token?: string } }>('/user/information', open, (request, reply) => {
    const { token } = request.query
    const person = token ? signIn(reply, sessions.useToken('connection', token), true) : request.user
    return people.information(person)
  })

  api.get('/user/token', ({ user }) => ({ token: sessions.createToken('download', user) }))

  api.post('/user/logout', open, (request, reply) => {
    if (request.sender) people.all.update(request.sender.id, { playerId: undefined })
    sessions.end(request, reply)
  })

  api.put<{ Body: { device?: { player?: string } } }>('/user/devices', ({ body, user }) => {
    const player = body.device?.player
    if (!player) refuse(400)
    people.all.update(user.id, { playerId: player })
  })

  api.delete('/users/:id(\\d+)/devices/:playerId', needs({ id: 'be person' }), ({ user }) => {
    people.all.update(user.id, { playerId: undefined })
  })
})
