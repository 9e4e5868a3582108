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
import { Connection } from './sending/connection'
import { state } from './device/state'
import { Broadcast, LiveEvents } from './dispatcher'
import { firstScreen } from './firstScreen'
import { toJson } from './http'
import { later, wait } from './later'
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
const longestPause = 30_000
/** A page's first connection that takes longer than this, in ms, has missed as much as a line that was cut. */
const longestStart = 60_000
/** Some balancers end each WebSocket sooner than this, in ms. */
const shortestLife = 60_000
/** So many in a row are no accident, such as another Wi-Fi. */
const mostEarlyCuts = 3
/** Within this many ms, thousands of windows find out whether the platform is back, too. */
const longestTurn = 3000

/** The live channel: one connection for each page, opened when a signed-in person's client boots. */
class SocketsService {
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
  private restingSince = 0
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
    if (!client) return void later(() => this.open(life), longestPause)
    const { server, path } = Config.socket
    const user = person.getUserObject()
    const socket = client.io(server, {
      path,
      timeout: 2000,
      reconnectionDelayMax: longestPause,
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
    socket.on('connect_error', () => client.abortHandshake(socket))
    this.keepOpen(socket, client.isServing)
    await new Promise<void>((resolve) => {
      socket.once('connect', resolve)
      socket.once('connect_error', () => resolve())
      later(resolve, 2000)
    })
  }

  private keepOpen(socket: Socket, isServing: () => Promise<boolean>) {
    let openedAt = 0
    let isOpen = false
    let earlyCuts = 0
    let pause = 1000
    const onLoss = (reason: unknown) => {
      if (reason === 'io client disconnect') return // the window has let go of it itself
      this.silentSince.value ||= this.restingSince || Date.now()
      this.restingSince = 0
      // Plain requests outlast a balancer that ends each WebSocket, after which every window would ask for all that it may
      // have missed. Once they are cut, too, a WebSocket follows.
      const { opts, engine } = socket.io
      const isLost = /^transport/.test(`${reason}`)
      if (isLost) {
        const isEarly = opts.upgrade !== false && Date.now() - openedAt < shortestLife
        earlyCuts = isEarly ? earlyCuts + 1 : 0
        opts.upgrade = earlyCuts < mostEarlyCuts
      }
      // Some balancers deal plain requests out in turn: what follows the handshake reaches a machine that knows nothing of it.
      // A WebSocket stays with its machine.
      opts.transports = isLost && !isOpen && engine.transport.name === 'polling' ? ['websocket'] : undefined
      isOpen = false
      // After the server refused or ended the connection, the library doesn't try again. But somebody may sign in in
      // another window, so this does.
      if (socket.active !== false) return
      later(() => socket === this.socket && !socket.active && socket.connect(), pause * (1 + Math.random()))
      pause = Math.min(2 * pause, longestPause)
    }
    socket.on('disconnect', onLoss)
    socket.on('connect_error', onLoss)
    // The server doesn't repeat the events of the time without a connection. After a restart, that may be back before the
    // platform is, which all windows then ask for what they have missed.
    const tellReturn = async () => {
      await wait(longestTurn * Math.random())
      for (let tries = 0; socket.connected && !(await isServing()); tries++) await Connection.untilBack(tries)
      const since = this.silentSince.value || this.restingSince
      if (!socket.connected || !since) return
      Broadcast.dispatch('socket:reconnected', since)
      this.noteHeard()
    }
    socket.on('connect', () => {
      if (Connection.isCut) Connection.check()
      this.tell('connect')
      pause = 1000
      const isReturn = openedAt > 0 || Date.now() - this.silentSince.value > longestStart
      openedAt = Date.now()
      isOpen = true
      if (isReturn) return void tellReturn()
      Broadcast.dispatch('socket:opened')
      this.noteHeard()
    })
  }

  private noteHeard() {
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

  private tell(event: string, data: unknown[] = []) {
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
