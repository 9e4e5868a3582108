/** What the live channel needs once the first screen is there. */
import type { Socket } from 'socket.io-client'
import { Broadcast } from './dispatcher'
import { later, wait } from './later'
import { Connection } from './sending/connection'
import { isServing } from './sending/delivery'
import type { SocketsService } from './sockets'

export { io } from 'socket.io-client'

/** A page's first connection that takes longer than this, in ms, has missed as much as a line that was cut. */
const longestStart = 60_000
/** Some balancers end each WebSocket sooner than this, in ms. */
const shortestLife = 60_000
/** So many in a row are no accident, such as another Wi-Fi. */
const mostEarlyCuts = 3
/** Within this many ms, thousands of windows find out whether the platform is back, too. */
const longestTurn = 3000

/**
 * The library leaves a handshake open that it has given up. Where something on the way never answers, each takes one of the
 * six connections that a browser opens to a server, and the page soon has none left.
 */
function abortHandshake({ io: { engine } }: Socket) {
  const { pollXhr } = engine.transport as { pollXhr?: { _xhr?: XMLHttpRequest | null } }
  const request = engine.readyState === 'opening' && pollXhr?._xhr
  // On a slow line, the next one goes out through what this one has opened.
  if (request) later(() => request.abort(), 5000)
}

/** What an event tells of. A notification may hold it twice over. */
interface Told {
  id?: unknown
  created_at?: string
  created?: string
  notification?: Told
}

/** The latest messages and notifications, as they came. */
let heard: string[] = []

/**
 * A server may deliver a message or a notification twice, and both are counted. Their own id and date tell them apart
 * from two that only look alike. Other events may say the same again, and mean it.
 */
export function isRepeated(event: string, data: unknown) {
  if (!/^(notification|post_message)/.test(event)) return false
  const told = data as Told | undefined
  const record = told?.notification?.notification ?? told?.notification ?? told
  if (!record?.id || !(record.created_at ?? record.created)) return false
  const text = event + JSON.stringify(data)
  if (heard.includes(text)) return true
  heard = [text, ...heard.slice(0, 99)]
  return false
}

/** Opens it again whenever it is lost, and tells what that means for those who listen. */
export function keepOpen(channel: SocketsService, socket: Socket) {
  let openedAt = 0
  let isOpen = false
  let earlyCuts = 0
  let pause = 1000
  const onLoss = (reason: unknown) => {
    if (reason === 'io client disconnect') return // the window has let go of it itself
    channel.silentSince.value ||= channel.restingSince || Date.now()
    channel.restingSince = 0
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
    later(() => socket === channel.socket && !socket.active && socket.connect(), pause * (1 + Math.random()))
    pause = Math.min(2 * pause, channel.longestPause)
  }
  socket.on('connect_error', () => abortHandshake(socket))
  socket.on('disconnect', onLoss)
  socket.on('connect_error', onLoss)
  // The server doesn't repeat the events of the time without a connection. After a restart, that may be back before the
  // platform is, which all windows then ask for what they have missed.
  const tellReturn = async () => {
    await wait(longestTurn * Math.random())
    for (let tries = 0; socket.connected && !(await isServing()); tries++) await Connection.untilBack(tries)
    const since = channel.silentSince.value || channel.restingSince
    if (!socket.connected || !since) return
    Broadcast.dispatch('socket:reconnected', since)
    channel.noteHeard()
  }
  socket.on('connect', () => {
    if (Connection.isCut) Connection.check()
    channel.tell('connect')
    pause = 1000
    const isReturn = openedAt > 0 || Date.now() - channel.silentSince.value > longestStart
    openedAt = Date.now()
    isOpen = true
    if (isReturn) return void tellReturn()
    Broadcast.dispatch('socket:opened')
    channel.noteHeard()
  })
}
