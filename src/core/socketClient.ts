/** What the live channel needs once the first screen is there. */
import type { Socket } from 'socket.io-client'
import { later } from './later'

export { io } from 'socket.io-client'
export { isServing } from './sending/delivery'

/**
 * The library leaves a handshake open that it has given up. Where something on the way never answers, each takes one of the
 * six connections that a browser opens to a server, and the page soon has none left.
 */
export function abortHandshake({ io: { engine } }: Socket) {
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
