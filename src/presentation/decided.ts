import { toRaw, type Directive } from 'vue'
import { glance } from '@/core/page/glance'

/** A hand that has rested on it for so long waits for the next entry, in ms. */
const pause = 1000

/** Where each entry is drawn. */
const places = new WeakMap<object, HTMLElement>()
/** Marks the element of an entry about which one press may decide for good. */
export const vEntry: Directive<HTMLElement, object> = (element, { value }) => void places.set(toRaw(value), element)

/** Where the hand was last; nowhere while somebody uses keys. */
let hand: PointerEvent | null = null
let list: Element | null = null
/** What is still in it. */
const decided: { element: HTMLElement; remove: () => unknown }[] = []
/** When the list has closed up under a hand. */
let movedAt = -Infinity
let timer: ReturnType<typeof setTimeout> | undefined

const isIn = (itsList: Element | null) => Boolean(hand && itsList?.contains(hand.target as Node))
/** Whether the hand is at what is decided, and waits for the next entry there. */
const isWaiting = () =>
  decided.some(({ element }) => {
    const { left, right, top, bottom } = element.getBoundingClientRect()
    const { clientX: x, clientY: y } = hand!
    return x >= left && x <= right && y >= top && y <= bottom
  })

function close() {
  clearTimeout(timer)
  for (const { remove } of decided.splice(0)) remove()
}
function rest() {
  clearTimeout(timer)
  // A lifted finger is nowhere until it presses again.
  if (hand!.pointerType === 'touch' || !isWaiting()) return
  timer = setTimeout(() => {
    if (!isWaiting()) return // the page has moved under the hand
    movedAt = performance.now()
    close()
  }, pause)
}
function follow(event: PointerEvent) {
  hand = event
  if (!decided.length) return
  if (isIn(list)) rest()
  else if (event.pointerType !== 'touch') close()
}
for (const type of ['pointermove', 'pointerdown'] as const)
  addEventListener(type, follow, { capture: true, passive: true })
addEventListener('keydown', () => ((hand = null), decided.length && close()), true)
addEventListener(
  'click',
  (event) => {
    if (!event.detail || !list) return
    const isThere = list.contains(event.target as Node)
    if (isThere && event.timeStamp < movedAt + glance) {
      event.preventDefault()
      event.stopImmediatePropagation()
    } else if (decided.length && (!isThere || isWaiting())) close()
  },
  true,
)

/**
 * Takes an entry from its list once it is decided. Under a hand, it stays in its place until then, greyed, until the hand has
 * left the list, or waits on it for the next entry: the next press hits what it was aimed at.
 */
export function dropDecided(entry: object, remove: () => unknown) {
  const element = places.get(toRaw(entry))
  const itsList = element?.closest('ul, table') ?? null
  if (!isIn(itsList)) return remove()
  if (decided.length && itsList !== list) close()
  element!.style.minHeight = `${element!.offsetHeight}px` // its buttons may go
  element!.style.opacity = '0.4'
  element!.inert = true
  list = itsList
  decided.push({ element: element!, remove })
  rest()
}
