import { toRaw, type Directive } from 'vue'
import { expectMove } from '@/core/page/presses'

/** Where each entry is drawn. */
const places = new WeakMap<object, HTMLElement>()
/** Marks the element of an entry that one press may take from its list. */
export const vEntry: Directive<HTMLElement, object> = (element, { value }) => void places.set(toRaw(value), element)

/** What was last under the hand; nothing while somebody uses keys, or a program that presses for them. */
let hand: Element | null = null
let list: Element | null = null
/** Take from it what is still there, and done. */
const removals: (() => unknown)[] = []

/** A hand that answers a question over the list comes back to it. */
function isIn(itsList: Element | null) {
  if (!hand || !itsList) return false
  const layer = hand.closest('[role=dialog], [data-backdrop]')
  // The list may be in a dialog, too, which has its backdrop before it.
  const isUnder = layer !== null && ![layer, layer.nextElementSibling].some((each) => each?.contains(itsList))
  return itsList.contains(hand) || isUnder
}

function closeUp() {
  if (removals.length) expectMove()
  for (const remove of removals.splice(0)) remove()
}

addEventListener(
  'pointermove',
  ({ target, pointerType }) => {
    hand = target as Element
    if (pointerType !== 'touch' && !isIn(list)) closeUp()
  },
  { capture: true, passive: true },
)
addEventListener('pointerdown', ({ target }) => (hand = target as Element), true)
// A finger is there until it scrolls or presses elsewhere.
addEventListener('pointercancel', closeUp, true)
addEventListener(
  'click',
  ({ detail }) => {
    if (!detail) hand = null
    if (!isIn(list)) closeUp()
  },
  true,
)
addEventListener('keydown', () => ((hand = null), closeUp()), true)

/**
 * Takes an entry from its list once it is done. Under a hand, it stays in its place until then, greyed, until the hand has
 * left the list: the next press hits what it was aimed at.
 */
export function dropDecided(entry: object, remove: () => unknown) {
  const element = places.get(toRaw(entry))
  const itsList = element?.closest('ul, table') ?? null
  if (itsList !== list) closeUp()
  if (!isIn(itsList)) {
    expectMove()
    return remove()
  }
  element!.style.minHeight = `${element!.offsetHeight}px` // its buttons may go
  element!.style.opacity = '0.4'
  element!.inert = true
  list = itsList
  removals.push(remove)
}
