/**
 * Live events. `Sockets.on` hears one by its name, `Dispatcher.addListener` one by its topic
 * (`services/notifications/topics` says what each carries), and `Broadcast.addListener` (`./dispatcher`) what happens
 * within the client. Each returns its undo, for `onScopeDispose`.
 *
 * - Thousands of windows hear the same event: `stagger` and, after missed events, `catchUp` spread their requests
 *   (`./stagger`). The first connection comes after the first answers: what can wait for it awaits `opening`, and
 *   `catchUpAtStart` is for what may lack something by then, and is a single small request.
 * - Where no connection comes, `catchUp` runs when somebody looks at the window again (`./page/lookBack`). Whoever can't
 *   wait for that asks `Sockets.silentSince`. What a press rests on: `services/askIfMissed`.
 * - Change the records that are there, as `services/workspaces/tree/newPosts` does, rather than load them again: a
 *   large company's tree is 2 MB.
 * - What a topic makes stale stands in `components/shell/auth/notificationTopics`.
 * - A list of listeners of one's own: `runAll` (`./later`), so that one that fails stops nothing else.
 */
import type { Socket } from 'socket.io-client'
import { ref } from 'vue'
import { isAndroid, isIOS } from './config/browser'
import { Config } from './config/config'
import { state } from './device/state'
import { Broadcast, LiveEvents } from './dispatcher'
import { firstScreen } from './firstScreen'
import { toJson } from './http'
import { later } from './later'
import { loadPart } from './parts'
import { readRecords } from './answerShapes'
import { person } from './user/person'

export const unixNow = () => Math.floor(Date.now() / 1000)

interface Listener {
  event: string
  receive: (data: unknown[]) => void
}

/** Whether one connection carries all requests. */
const sharesLine = () =>
  (performance.getEntriesByType('navigation') as PerformanceNavigationTiming[]).some(({ nextHopProtocol }) =>
    /^h[23]/.test(nextHopProtocol),
  )

const loadClient = () => import('./socketClient')

/** The live channel: one connection for each page, opened when a signed-in person's client boots. */
export class SocketsService {
  socket: Socket | null = null
  /** Unix time of the last change of screen, sent when connecting. */
  lastChangeTS = unixNow()
  platform: 'desktop' | 'android' | 'ios' = 'desktop'
  isMobile = false
  appVersion: string | null = null
  appBuild: string | null = null
  /** Since when events may be missing, in ms; 0 once people can ask for them, and where no connection is wanted. */
  readonly silentSince = ref(0)
  /** What happened before, in ms, may have been missed: the connection has opened since, or the line was back. */
  heardSince = 0
  /** Settles once the first connection is there or has failed. What is asked for after it misses nothing. */
  opening: Promise<void> | null = null
  /** Since when a window does without its connection, in ms, as it was hidden. */
  restingSince = 0
  /** How long it waits at most before it tries again, in ms. */
  readonly longestPause = 30_000
  private life = 0
  private listeners = new Set<Listener>()

  /** Resolves after the first success or failure, so that a failed connection delays nothing. */
  init(): Promise<void> {
    // The server ends the connection together with the session: a new sign-in opens it again.
    if (this.socket?.active === false) this.socket.connect()
    this.opening ??= this.open(this.life)
    return this.opening
  }

  /**
   * Listens to an event of the server, or to "connect". The callback runs after the current processing. Returns the
   * function that stops it.
   */
  on<Data extends unknown[]>(event: string, callback: (...data: Data) => void) {
    if (!this.opening) return () => {}
    const listener = { event, receive: (data: unknown[]) => callback(...(data as Data)) }
    this.listeners.add(listener)
    return () => void this.listeners.delete(listener)
  }

  async send(event: string, payload: unknown, acknowledgement?: (...answer: unknown[]) => void) {
    if (!this.socket) await this.opening
    this.socket?.emit(event, JSON.parse(toJson(payload) ?? 'null'), (...answer: unknown[]) =>
      later(() => acknowledgement?.(...answer)),
    )
  }

  /**
   * Without a WebSocket, the channel keeps one of the six connections that a browser opens to a server: six windows would
   * leave none for the one in use. Over a WebSocket or HTTP/2 it stays, as titles count what is new in hidden windows, too.
   */
  rest() {
    if (!this.socket?.connected || this.socket.io.engine.transport.name !== 'polling' || sharesLine()) return
    this.restingSince = Date.now()
    this.socket.disconnect()
  }

  /** Opens it again, which brings what was missed. Returns false where it wasn't closed. */
  resume() {
    if (this.restingSince) this.socket?.connect()
    return this.restingSince > 0
  }

  async destroy() {
    const { socket } = this
    this.listeners.clear()
    this.socket = null
    this.opening = null
    this.silentSince.value = 0
    this.restingSince = 0
    this.life++
    socket?.removeAllListeners()
    socket?.disconnect()
  }

  /** Whether events may be missing since then, in ms. */
  hasMissed(since = 0) {
    return since <= this.heardSince || Boolean(this.silentSince.value || this.restingSince)
  }

  private async open(life: number) {
    this.silentSince.value ||= Date.now()
    await firstScreen
    this.describeDevice()
    const client = await loadPart(loadClient).catch(() => null)
    if (life !== this.life) return // closed before it was open
    if (!client) return void later(() => this.open(life), this.longestPause)
    const { server, path } = Config.socket
    const user = person.getUserObject()
    const socket = client.io(server, {
      path,
      timeout: 2000,
      reconnectionDelayMax: this.longestPause,
      withCredentials: true,
      forceNew: true,
      query: {
        userId: user?.securedId || user?.id,
        isMobile: this.isMobile,
        lastChangeTS: this.lastChangeTS,
        now: unixNow(),
        platform: this.platform,
        appVersion: this.appVersion,
        appBuild: this.appBuild,
      },
    })
    this.socket = socket
    socket.onAny((event: string, ...data: unknown[]) => {
      if (client.isRepeated(event, data[0])) return
      const records = readRecords(data)
      LiveEvents.relay(event, records[0])
      this.tell(event, records)
    })
    client.keepOpen(this, socket)
    await new Promise<void>((resolve) => {
      socket.once('connect', resolve)
      socket.once('connect_error', () => resolve())
      later(resolve, 2000)
    })
  }

  noteHeard() {
    this.silentSince.value = this.restingSince = 0
    this.heardSince = Date.now()
  }

  private describeDevice() {
    const { userAgent } = navigator
    this.isMobile = isIOS(userAgent) || isAndroid(userAgent)
    if (!this.isMobile) return
    this.platform = isIOS(userAgent) ? 'ios' : 'android'
    this.appVersion = state.device.version ?? ''
    this.appBuild = state.device.build ?? ''
  }

  private find(event: string) {
    return [...this.listeners].filter((listener) => listener.event === event)
  }

  tell(event: string, data: unknown[] = []) {
    for (const listener of this.find(event)) later(() => this.listeners.has(listener) && listener.receive(data))
  }
}

export const Sockets = new SocketsService()

Broadcast.addListener('connection:back', () => {
  const { socket, silentSince } = Sockets
  Sockets.heardSince = Date.now() // a connection that has outlived the cut may still owe events
  if (!socket || socket.connected || !silentSince.value) return
  // By now the pause until the next try may be long.
  socket.disconnect()
  socket.connect()
})
