import type { Transition } from '@uirouter/core'

/** Stored with each entry of the browser's history, as long as the tab is open. */
interface Mark {
  id: string
  /** The path of the entry before it. */
  before: string | null
  /** How many entries come before it. */
  depth: number
  /** The entry with which its screen was created. */
  screen?: string
  /** A second entry of the same page, above its own: see `core/page/back`. */
  isUpper?: boolean
}

let current: Mark | null = null
let path = ''
let count = 0

const read = () => (history.state as { mark?: Mark } | null)?.mark ?? null

/** The page that shows stands on this entry. */
export function standOn(entry: Mark) {
  current = entry
  history.replaceState({ ...history.state, mark: entry }, '')
}

/** Whether the move was made with the browser's back or forward button. */
export const isReturn = (transition: Transition) => transition.originalTransition().options().source === 'url'
/** Whether the same page is loaded again because something on it has changed. */
export const isReload = (transition: Transition) => Boolean(transition.options().custom?.reloads)

/** Whether the page goes on showing the same list: with other entries, or in another way. */
export const isSameList = (transition: Transition) => Boolean(transition.options().custom?.isList)

/** Whether its screen stays with that. */
export const keepsScreen = (transition: Transition) =>
  isSameList(transition) && `${transition.from().name}.`.startsWith(`${transition.to().name}.`)

/** The id of the current history entry. It is the same again after going away and back. */
export const getEntryId = () => read()?.id ?? ''

/** The id of the entry whose page still shows, while the browser may be on its way to another one. */
export const getShownEntryId = () => current?.id ?? ''

/** Whether a screen was created on the way between the entry that shows and the one that the browser has gone to. */
export const isOtherScreen = () => current?.screen !== read()?.screen

/** Called after each move, once the address has changed. */
export function markEntry(transition: Transition) {
  const isReplaced = transition.options().location === 'replace' && current
  const id = `${performance.timeOrigin}/${++count}`
  const screen = transition.entering().length ? id : current?.screen
  const entry =
    read() ?? (isReplaced ? current! : { id, screen, before: path || null, depth: (current?.depth ?? 0) + 1 })
  path = location.pathname
  standOn(entry)
}

let leadsWithin = () => false
/** Sets what knows whether Back would only lead back within a frame of the page. */
export const askFramesWith = (check: typeof leadsWithin) => (leadsWithin = check)

/** Goes back if the previous page has this address, so that it appears as it was left. Returns whether it did. */
export function goBackTo(address: string) {
  if (!address || leadsWithin() || current?.before !== new URL(address, location.origin).pathname) return false
  history.back()
  return true
}

/** The entry whose page shows, and the one that the browser has gone to. */
export const getEntries = () => ({ shown: current, reached: read() })
