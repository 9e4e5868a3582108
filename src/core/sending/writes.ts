import { person } from '@/core/user/person'

/**
 * The server keeps its answers to writes, and compares what decisions rest on. It says so among its settings: any other
 * gets only what the interface names.
 */
export const knowsWriteIds = () => person.hasRole('HAS_WRITE_IDS')

/**
 * The id under which a write counts once. Only who must find out after a reload what became of it makes one, and sends it
 * within the record: `{ ...record, ...newWriteId() }`. All other writes get theirs by themselves.
 */
export interface WriteId {
  $$write?: string
}

const newId = () =>
  `${person.getUserObject()?.id ?? 0}.${[...crypto.getRandomValues(new Uint32Array(3))].map((part) => part.toString(36)).join('')}`

export const newWriteId = (): WriteId => (knowsWriteIds() ? { $$write: newId() } : {})

/**
 * What is being sent right now: whether it was joined with a stored record, whether this page has just stored what it
 * changes, and what withdraws it.
 */
let current: { isJoined?: boolean; isKnown?: boolean; signal?: AbortSignal } = {}
export const getSending = () => current
export const mustBeFresh = () => Boolean(current.isJoined)

/** This holds for the requests that `send` makes before it waits for anything. */
export function sendWith<Answer>(more: typeof current, send: () => Answer) {
  const before = current
  current = { ...before, ...more }
  try {
    return send()
  } finally {
    current = before
  }
}

/**
 * Sends a record in which somebody's changes were joined with what was stored. That is only as good as its reading: sent
 * minutes later, it would take back what colleagues have stored since. So once it has waited for the line, or got lost on
 * the way, it doesn't leave again, but fails for `readAnew` (`./readAnew`), which a form brings with its `sendForm`.
 */
export const sendFresh = <Answer>(send: () => Answer) => sendWith({ isJoined: true }, send)

/** The id with which a body travels. It stands in the body itself, or in the record that this holds. */
export function nameWrite(body: unknown) {
  if (!knowsWriteIds()) return undefined
  const records = [body, ...Object.values(Object(body))] as (WriteId | null | undefined)[]
  return records.find((each) => each?.$$write)?.$$write ?? newId()
}
