/*
 * Opens real socket.io connections to one shared server, changes things through its records or its
 * HTTP interface, and looks at what the clients receive. Since no event tells that nothing will
 * come, a test sends one of its own and awaits the acknowledgement before it compares the
 * collected topics. Sockets are closed after each test, but changes to the records stay for the
 * tests that follow. Tests that change the environment or stop the server start another one for
 * themselves.
 */
import { connect as connectTo } from 'node:net'
import { type ManagerOptions, type Socket, io } from 'socket.io-client'
import { afterAll, afterEach, beforeAll, expect, it, vi } from 'vitest'
import { demoPassword } from './demo/people'
import { startServer, type Visitor } from './testing'

let started: Awaited<ReturnType<typeof startServer>>
let sockets: Socket[] = []
beforeAll(async () => {
  started = await startServer()
})
afterEach(() => {
  for (const socket of sockets) socket.close()
  sockets = []
})
afterAll(() => started.server.close())

/**
 * Connects with the cookie of this account, or without one if there is no email, and lets `userId`
 * ask for somebody else's events. `forceNew` keeps the client library from reusing a connection
 * that carries another cookie. The headers are merged after `...options`, since `extraHeaders`
 * from a test would otherwise replace the cookie.
 */
async function connect(email: string | undefined, userId: number, options: Partial<ManagerOptions> = {}) {
  const { cookie } = await started.visitor(email)
  const socket = io(started.server.url, {
    path: '/socket',
    forceNew: true,
    query: { userId },
    ...options,
    extraHeaders: { ...(cookie && { cookie }), ...options.extraHeaders },
  })
  sockets.push(socket)
  const topics: string[] = []
  socket.on('notification', ({ topic }) => topics.push(topic))
  // A refusal resolves as well, so callers can examine `socket.connected` instead of catching an
  // error.
  await new Promise((resolve) => socket.on('connect', () => resolve(true)).on('connect_error', resolve))
  return { socket, topics }
}

const idOf = (email: string) => started.server.people.byName(email)!.id

it('sends events to the person whose cookie it is, whatever the query says', async () => {
  const employee = idOf('employee@demo.test')
  const own = await connect('employee@demo.test', employee)
  // This person may not assist, so the server ignores the asked id: the socket does connect, but
  // in the room of its own person.
  const curious = await connect('external@demo.test', employee)
  const assisting = await connect('admin@demo.test', employee)
  const stranger = await connect(undefined, employee)
  expect(stranger.socket.connected).toBe(false)

  started.server.live.notify([employee], 'new_like', { id: 1 })
  // The acknowledgement arrives after everything that was sent before it.
  for (const { socket } of [own, curious, assisting]) await socket.timeout(2000).emitWithAck('any event', {})
  expect([own, curious, assisting].map(({ topics }) => topics)).toEqual([['new_like'], [], ['new_like']])
})

it('tells open pages of what an administrator writes, by a topic that clients know', async () => {
  const { id, organizational_units } = started.server.people.byName('employee@demo.test')!
  const { socket, topics } = await connect('employee@demo.test', id)
  const admin = await started.visitor('admin@demo.test')
  const organizationalUnitsIds = organizational_units.map((unit) => unit.id)
  const notification = { title: 'Inventaire', message: 'Samedi', notificationTarget: '5', organizationalUnitsIds }
  await admin.post('/users/send/notifications', { notification })
  await socket.timeout(2000).emitWithAck('any event', {})
  expect(topics).toEqual(['new_post_notification'])
})

it.each(['polling', 'websocket'])('opens no channel for a page on another port: %s', async (transport) => {
  const open = async (origin: string) => {
    const { socket } = await connect('employee@demo.test', 1, { transports: [transport], extraHeaders: { origin } })
    return socket.connected
  }
  expect([await open(started.server.url), await open('http://localhost:9')]).toEqual([true, false])
})

it('ends assistance with the role that allows it', async () => {
  const { people } = started.server
  const admin = people.byName('admin@demo.test')!
  const { roles } = admin
  const { socket } = await connect(admin.email, idOf('employee@demo.test'))
  people.all.update(admin.id, { roles: ['ROLE_INTERNAL'] })
  await vi.waitFor(() => expect(socket.connected).toBe(false))
  // The server is shared, and later tests need this account as an administrator.
  people.all.update(admin.id, { roles })
})

const hugo = 'hugo.salaun@orival.test'
// The rows run in this order on one account. Its removal comes last, because every row first signs
// in as that person.
it.each<[string, (visitor: Visitor) => Promise<unknown>]>([
  ['signs out', (visitor) => visitor.post('/user/logout')],
  ['gets a new password', () => started.server.sessions.setPassword(started.server.people.byName(hugo)!, demoPassword)],
  [
    'loses the account',
    async () => (await started.visitor('admin@demo.test')).request('DELETE', `/api/users/${idOf(hugo)}`),
  ],
])('ends the live connection of somebody who %s', async (_name, end) => {
  const visitor = await started.visitor(hugo)
  const socket = io(started.server.url, { path: '/socket', forceNew: true, extraHeaders: { cookie: visitor.cookie } })
  sockets.push(socket)
  await new Promise<void>((resolve) => socket.on('connect', resolve))
  // Listens before the connection is ended, or the event could be missed. The reason expected
  // below is the one that the client gives when the server disconnects it, not when a line breaks.
  const reason = new Promise((resolve) => socket.on('disconnect', resolve))
  await end(visitor)
  expect(await reason).toBe('io server disconnect')
})

it('counts a notice until the person has looked at his list', async () => {
  const visitor = await started.visitor('external@demo.test')
  const unread = async () => (await visitor.get('/user/information')).body.unread_notifications
  expect(await unread()).toBe(0)
  started.server.notices.give([idOf('external@demo.test')], 'new_like', { type: 'like', title: 'Bravo', postId: 3 })
  expect(await unread()).toBe(1)

  const [notice] = (await visitor.get('/notifications/by/user?page=1&limit=1')).body
  const user = (await visitor.get('/user/information')).body
  const user_modify = { ...user, last_notification_id_viewed_from_panel: notice.id }
  await visitor.put(`/users/${user.id}`, { user_modify })
  expect(await unread()).toBe(0)
  expect(notice.read).toBe(false)
})

it('answers as journeys ask it to, only in tests', async () => {
  const ask = { method: 'get', path: '/brands', status: 500, body: '{"broken', times: 1 }
  expect((await (await started.visitor()).request('POST', '/test/answer', ask)).status).toBe(404)

  // The variable is set only while this server starts, and the answers asked for below still work
  // after it is gone.
  vi.stubEnv('QUORVEL_TEST', '1')
  const answering = await startServer()
  vi.unstubAllEnvs()
  const visitor = await answering.visitor('employee@demo.test')
  await visitor.request('POST', '/test/answer', ask)
  // Without a status the next request fails as if the connection broke, and without `times` that
  // happens once: the second request for `/tips` gets 200.
  await visitor.request('POST', '/test/answer', { path: '/tips' })
  await expect(visitor.get('/brands')).rejects.toThrow(SyntaxError)
  expect((await visitor.get('/brands')).status).toBe(200)
  await expect(visitor.get('/tips')).rejects.toThrow('fetch failed')
  expect((await visitor.get('/tips')).status).toBe(200)
  await answering.server.close()
})

it('stops while a browser holds a line that it has not used yet', async () => {
  const { server } = await startServer()
  // A bare TCP connection that never sends a request. The empty handler is needed because an
  // `error` event without a listener is thrown, which could happen when the server cuts the line.
  const line = connectTo(Number(new URL(server.url).port), '127.0.0.1').on('error', () => {})
  await new Promise((resolve) => line.on('connect', resolve))
  await (await fetch(server.url)).text() // by now the server knows both
  const hasStopped = server.close().then(() => true)
  // The timer resolves to undefined, so a server that waits for the unused line fails here after
  // five seconds.
  expect(await Promise.race([hasStopped, new Promise((resolve) => setTimeout(resolve, 5000))])).toBe(true)
  line.destroy()
})
