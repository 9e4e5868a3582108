import { expect, test, vi } from 'vitest'
import { Config } from './config/config'
import { Broadcast, LiveEvents } from './dispatcher'
import { Sockets } from './sockets'
import { answerRequests, refuse } from './testing'

type Run = (...data: unknown[]) => void
/**
 * Vitest moves `vi.mock` above the imports, so what the replacements use has to be hoisted with
 * them.
 */
const line = vi.hoisted(() => ({
  handlers: {} as Record<string, Run[]>,
  hearAll: (() => {}) as Run,
  connect: () => {},
}))
vi.mock('./firstScreen', () => ({ firstScreen: Promise.resolve() }))
vi.mock('socket.io-client', () => ({
  io: () => ({
    on: (event: string, run: Run) => (line.handlers[event] ??= []).push(run),
    // Answers "connect" at once, so that `init` settles without its timer of 2 seconds, which
    // would stand still under fake timers.
    once: (event: string, run: Run) => event === 'connect' && run(),
    onAny: (run: Run) => (line.hearAll = run),
    removeAllListeners: () => {},
    // As after its own end or a refusal: the library doesn't try again.
    active: false,
    connected: true,
    io: { opts: {}, engine: { transport: { name: 'polling' } } },
    connect: () => line.connect(),
    // The loss handler ignores this reason, so a connection that the window closes itself leads to
    // no new try.
    disconnect: () => line.handlers.disconnect?.forEach((run) => run('io client disconnect')),
  }),
}))

test('whoever listens hears each event and connection, with ids as numbers, until they stop', async () => {
  Config.socket = { server: '', path: '' }
  const opening = Sockets.init()
  const [early, late, everybody, connect] = [vi.fn(), vi.fn(), vi.fn(), vi.fn()]
  // `init` sets `opening` before it waits for anything, and `on` accepts listeners from then on.
  // Without it, `on` registers nothing.
  const stop = Sockets.on('news', early) // before the connection is open
  await opening
  Sockets.on('news', late)
  Sockets.on('connect', connect)
  LiveEvents.hearAll(everybody)

  line.handlers.connect.forEach((run) => run())
  line.hearAll('news', { id: '5' })
  line.hearAll('other', { id: 6 })
  expect(early).not.toHaveBeenCalled() // only after the current processing
  await vi.waitFor(() => expect(late).toHaveBeenCalledTimes(1))
  expect([early.mock.calls, late.mock.calls, everybody.mock.calls[0][0]]).toEqual([
    [[{ id: 5 }]],
    [[{ id: 5 }]],
    { id: 5 },
  ])
  expect(connect).toHaveBeenCalledTimes(1)

  line.hearAll('news', { id: 7 })
  // The event is already on its way, but `tell` looks again whether the listener is still there
  // just before it calls it.
  stop()
  await vi.waitFor(() => expect(late).toHaveBeenCalledTimes(2))
  expect(early).toHaveBeenCalledTimes(1)
})

test('a message or notification that comes twice is heard once; what may be said again is heard again', async () => {
  const heard: string[] = []
  LiveEvents.hearAll((_, name) => heard.push(name))
  const message = { id: 5, created_at: '2026-01-01 10:00:00' }
  const notice = { topic: 'new_like', notification: { notification: { id: 5, created: '2026-01-01' } } }
  // It has no id in its inner record, so two of them can't be told from one that came twice, and
  // both are heard.
  const post = { topic: 'new_post', notification: { workspace_id: 1 } }
  const events = {
    post_message: message,
    notification: notice,
    live_campaign_question: message,
    add_comment_5: message,
  }
  // An object holds a name only once, so the second kind of "notification" is added as a pair.
  for (const [name, data] of [...Object.entries(events), ['notification', post]] as const) {
    line.hearAll(name, data)
    line.hearAll(name, data)
  }
  line.hearAll('post_message', { ...message, id: 6 })
  const twice = ['live_campaign_question', 'add_comment_5', 'notification'].flatMap((name) => [name, name])
  await vi.waitFor(() => expect(heard).toEqual(['post_message', 'notification', ...twice, 'post_message']))
})

test('a first connection has missed little; one that is lost, or comes much later, all, once the platform is back', async () => {
  vi.useFakeTimers()
  const heard: string[] = []
  const answers: number[] = []
  Config.apiUrl = '/api'
  // Each request uses up one queued status. Once none is left, the platform answers with 200.
  answerRequests({ 'GET /sso_configs': () => refuse(answers.shift() ?? 200) })
  for (const event of ['socket:opened', 'socket:reconnected'] as const)
    Broadcast.addListener(event, () => heard.push(event))
  /** What each connection has missed, after as many seconds without one. */
  async function connect(...silences: number[]) {
    await Sockets.destroy()
    // The replaced `removeAllListeners` does nothing, so without this the handlers of the former
    // connection would run along with the new ones.
    line.handlers = {}
    heard.length = 0
    await Sockets.init()
    for (const silence of silences) {
      line.handlers.connect_error.forEach((run) => run()) // the first try often comes too early
      // Moves only the clock and runs no timers. Up to 60 seconds count as a normal start: 1 and
      // 20 stay below, 90 is above and counts as a return.
      vi.setSystemTime(Date.now() + 1000 * silence)
      line.handlers.connect.forEach((run) => run())
      // A return is told after a random wait of up to 3 seconds, which this outlasts.
      await vi.advanceTimersByTimeAsync(3100)
    }
    return heard
  }
  expect(await connect(1)).toEqual(['socket:opened'])
  expect(await connect(20, 1)).toEqual(['socket:opened', 'socket:reconnected'])
  answers.push(502, 502)
  // The platform still refuses, so nothing is told yet and `silentSince` keeps its time. Only the
  // later success sets it to 0.
  expect(await connect(90)).toEqual([])
  expect(Sockets.silentSince.value).toBeGreaterThan(0)
  await vi.advanceTimersByTimeAsync(10_000)
  expect([heard, Sockets.silentSince.value]).toEqual([['socket:reconnected'], 0])
  vi.useRealTimers()
})

test('a window that comes back just as the server refuses it tries again, and not while it rests', async () => {
  await Sockets.destroy()
  line.handlers = {}
  await Sockets.init()
  line.handlers.connect.forEach((run) => run())
  vi.useFakeTimers()
  // Without an entry for HTTP/2 or HTTP/3, `rest` takes the line as not shared and lets go of
  // plain requests.
  Object.assign(performance, { getEntriesByType: () => [] })
  line.connect = vi.fn()
  Sockets.rest()
  vi.advanceTimersByTime(5000)
  expect(line.connect).not.toHaveBeenCalled()
  Sockets.resume()
  line.handlers.connect_error.forEach((run) => run(new Error('refused')))
  vi.advanceTimersByTime(5000)
  // One call comes from `resume`, the other from the try after the refusal. Its first pause is
  // between 1 and 2 seconds, so 5 are enough.
  expect(line.connect).toHaveBeenCalledTimes(2)
  vi.useRealTimers()
})

test('only plain requests that break right after their handshake make the next connection begin with a WebSocket', async () => {
  await Sockets.destroy()
  line.handlers = {}
  await Sockets.init()
  const { opts, engine } = Sockets.socket!.io
  const run = (event: string, reason?: unknown) => line.handlers[event].forEach((each) => each(reason))
  function fail(transport: string, message: string, hasBegun = false) {
    engine.transport = { name: transport } as typeof engine.transport
    // As text, this reason begins with "Error:", not with "transport", so by itself it clears
    // `transports`. Only the "disconnect" that follows, before any "connect", asks for a
    // WebSocket.
    run('connect_error', new Error(message))
    if (hasBegun) run('disconnect', 'transport error')
    return opts.transports
  }
  function lose(transport: string) {
    engine.transport = { name: transport } as typeof engine.transport
    // Once "connect" was heard, the handshake has proved itself, and a loss leaves the choice of
    // transport to the library.
    run('connect')
    run('disconnect', 'transport close')
    return opts.transports
  }
  const dealtOut = () => fail('polling', 'xhr post error', true)
  expect([dealtOut(), lose('websocket')]).toEqual([['websocket'], undefined]) // something cuts it
  expect([dealtOut(), fail('websocket', 'timeout')]).toEqual([['websocket'], undefined]) // nothing answers it
  expect([fail('polling', 'xhr poll error'), lose('polling')]).toEqual([undefined, undefined]) // the line is cut
})
