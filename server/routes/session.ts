/*
 * Recognises people by password, by token or by an existing session, and ends that recognition
 * again. Every route that starts a session goes through signIn, which turns away unknown and
 * disabled people first. A token is made for one purpose and must be used for the same one:
 * 'refresh' tokens come back to /token/refresh, and 'connection' tokens to /user/information. The
 * other routes record starts of the app and keep the playerId of a person.
 */
import type { FastifyReply } from 'fastify'
import { Each, Fields, Flag, Text } from '../bodies'
import type { Person } from '../records/people'
import { defineRoutes, needs, open, refuse, takes } from '../requests'
import type { Connection } from '../session'

/** Signing in and out. */
export default defineRoutes(({ api, store, sessions, people, settings, now }) => {
  const connections = store.collection<Connection>('connections')

  function signIn(reply: FastifyReply, person: Person | null | undefined, byLink = false): Person {
    // Covers a wrong password as well as a token that leads to nobody, with the same message.
    if (!person) refuse(401, { message: 'Bad credentials' })
    if (!person.enabled) refuse(401, { message: 'Account is disabled.' })
    sessions.start(reply, person, byLink)
    return person
  }

  api.post('/login_check', takes({ _username: Text, _password: Text }, open), async ({ body }, reply) => {
    const person = await sessions.findByPassword(body._username ?? '', body._password, settings.mostRefusals)
    // Stands before signIn, so no session is started while the password has to be changed.
    // Disabled people skip it and get their own message from signIn.
    if (person?.enabled && sessions.mustChangePassword(person, settings.json('PASSWORD_DELAY', 0)))
      refuse(403, { message: 'NEED_TO_CHANGE_PASSWORD' })
    // Arguments are evaluated from left to right, so signIn has started the session before
    // reply.request.session is read. Another order would hand over the session from before.
    return { refresh_token: sessions.createToken('refresh', signIn(reply, person), reply.request.session) }
  })

  api.post('/login/sso/token', takes({ access_token: Text, code: Text }, open), ({ body }, reply) => {
    const person = signIn(reply, sessions.useToken('identity', body.access_token || body.code))
    return { token: sessions.createToken('connection', person, reply.request.session) }
  })

  api.post('/token/refresh', takes({ refresh_token: Text }, open), (request, reply) => {
    const { body } = request
    // A request without a token may still be renewed by its session, and then gets an empty answer
    // instead of a new refresh token.
    if (!body.refresh_token && sessions.renew(request, reply)) return {}
    const person = sessions.useToken('refresh', body.refresh_token)
    if (!person) {
      // Has to come before refuse, which ends the request.
      sessions.dropCookie(reply)
      refuse(401)
    }
    return { refresh_token: sessions.createToken('refresh', signIn(reply, person), reply.request.session) }
  })

  const starting = takes({ is_mobile: Flag, ...Each(Text, 'application_version', 'mobile_os') }, open)
  api.post('/users/login/history', starting, (request) => {
    const { body, sender } = request
    // The status tells a client whose cookie no longer leads to anybody (401) from one that sent
    // no cookie (418).
    if (!sender) return refuse(sessions.hasCookie(request) ? 401 : 418)
    const [application_version, mobile_os] = [body.application_version ?? undefined, body.mobile_os ?? undefined]
    const is_mobile = Boolean(body.is_mobile)
    connections.insert({ personId: sender.id, at: now(), is_mobile, application_version, mobile_os })
    return {}
  })

  api.get<{ Querystring: { token?: string } }>('/user/information', open, (request, reply) => {
    const { token } = request.query
    // A token takes precedence over the person who is already signed in.
    const person = token ? signIn(reply, sessions.useToken('connection', token), true) : request.user
    return people.information(person)
  })

  api.get('/user/token', ({ user, session }) => ({ token: sessions.createToken('download', user, session) }))

  api.post('/user/logout', open, (request, reply) => {
    // The route is open, so there may be no sender; the session is ended all the same.
    if (request.sender) people.all.update(request.sender.id, { playerId: undefined })
    sessions.end(request, reply)
  })

  api.put('/user/devices', takes({ device: Fields({ player: Text }) }), ({ body, user }) => {
    const player = body.device?.player
    if (!player) refuse(400)
    // There is one playerId per person, so a new device replaces the former one.
    people.all.update(user.id, { playerId: player })
  })

  api.delete('/users/:id(\\d+)/devices/:playerId', needs({ id: 'be person' }), ({ user }) => {
    people.all.update(user.id, { playerId: undefined })
  })
})
