import type { Transition } from '@uirouter/core'

/** What an entry of the browser's history knows of itself; it lasts as long as the tab does. */
interface Mark {
  id: string
  /** The path of the entry before it. */
  before: string | null
  /** How far it is from the first one. */
  depth: number
}

let current: Mark | null = null
let path = ''
let count = 0

const read = () => (history.state as { mark?: Mark } | null)?.mark ?? null

/** Back or forward, as opposed to a new move. */
export const isReturn = (transition: Transition) => transition.originalTransition().options().source === 'url'
/** The same page once more, because something on it has changed. */
export const isReload = (transition: Transition) => Boolean(transition.options().custom?.reloads)

/** The entry that the address stands in: the same one again whenever somebody comes back to it. */
export const getEntryId = () => read()?.id ?? ''

/** After each move, once the address is written. */
export function markEntry(transition: Transition) {
  const isReplaced = transition.options().location === 'replace' && current
  current =
    read() ??
    (isReplaced
      ? current!
      : { id: `${performance.timeOrigin}/${++count}`, before: path || null, depth: (current?.depth ?? 0) + 1 })
  path = location.pathname
  history.replaceState({ ...history.state, mark: current }, '')
}

/** Goes back when that is where the address leads, so that one finds the place as one left it. */
export function goBackTo(address: string) {
  if (!address || current?.before !== new URL(address, location.origin).pathname) return false
  history.back()
  return true
}

/** The address has gone back, and the page hasn't followed yet. */
export const isGoingBack = (transition: Transition) =>
  isReturn(transition) && current !== null && (read()?.depth ?? Infinity) < current.depth

/** Undoes a press on the browser's back or forward button that somebody has thought better of. */
export async function returnToEntry() {
  const target = read()
  if (!current || !target || target.depth === current.depth) return
  const isBack = new Promise((resolve) => addEventListener('popstate', resolve, { once: true }))
  history.go(current.depth - target.depth)
  await isBack
}
