import { toRaw, type Directive } from 'vue'
import { expectMove } from '@/core/page/presses'

/** Where each entry is drawn. */
const places = new WeakMap<object, HTMLElement>()
/** Marks the element of an entry that one press may take from its list. */
const note = (element: HTMLElement, { value }: { value: object }) => void places.set(toRaw(value), element)
export const vEntry: Directive<HTMLElement, object> = {
  mounted: note,
  updated: note,
  beforeUnmount: (element) => element.inert && closeUp(), // some pages come back as they were
}

/** What was last under the hand; nothing while somebody uses keys, or a program that presses for them. */
let hand: Element | null = null
/** The page or dialog in which something is done: what lies below a list would move with it. */
let area: Element | null = null
/** Take from it what is still there, and done. */
const removals: (() => unknown)[] = []

function isIn(its: Element | null) {
  if (!hand || !its) return false
  // A hand that answers a question over it comes back.
  const layer = hand.closest('[role=dialog], [data-beside-dialogs]')
  // A dialog has its own backdrop before it.
  const isOver = layer !== null && ![layer, layer.nextElementSibling].some((each) => each?.contains(its))
  return its.contains(hand) || isOver || !hand.isConnected // what it pressed has gone
}

function closeUp() {
  if (removals.length) expectMove()
  for (const remove of removals.splice(0)) remove()
}

addEventListener(
  'pointermove',
  ({ target, pointerType }) => {
    hand = target as Element
    if (pointerType !== 'touch' && !isIn(area)) closeUp()
  },
  { capture: true, passive: true },
)
addEventListener('pointerdown', ({ target }) => (hand = target as Element), true)
// A finger is there until it presses elsewhere.
addEventListener(
  'click',
  ({ detail }) => {
    if (!detail) hand = null
    if (!isIn(area)) closeUp()
  },
  true,
)
function leave() {
  hand = null
  closeUp()
}
addEventListener('keydown', leave, true)
// A mouse has left past the window's edge, too.
document.documentElement.addEventListener('pointerleave', ({ pointerType }) => pointerType === 'mouse' && leave())

/**
 * Takes an entry from its list once it is done. Under a hand, it stays in its place, greyed, until that has left the page or
 * the dialog: the next press hits what it was aimed at.
 */
export function dropDecided(entry: object, remove: () => unknown) {
  // The cards of a feed are there before this is loaded.
  const findCard = () => document.querySelector<HTMLElement>(`main [data-post="${(entry as { id?: number }).id}"]`)
  const element = places.get(toRaw(entry)) ?? findCard()
  const its = element?.closest('main, [role=dialog]') ?? null
  if (its !== area) closeUp()
  area = its
  removals.push(remove)
  if (!isIn(its)) return closeUp()
  // Its buttons may go, and others may comment on it.
  Object.assign(element!.style, { height: `${element!.offsetHeight}px`, overflow: 'hidden', opacity: '0.4' })
  element!.inert = true
}
