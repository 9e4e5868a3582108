import { toRaw, type Directive } from 'vue'

/** A hand that has rested for so long isn't about to press, in ms. */
const rest = 1000
/** Sooner than this, nobody has seen what has moved, in ms. */
const glance = 300

/** Where each entry is drawn. */
const places = new WeakMap<object, HTMLElement>()
/** Marks the element of an entry about which one press may decide for good. */
export const vEntry: Directive<HTMLElement, object> = (element, { value }) => void places.set(toRaw(value), element)

let isByKey = false
addEventListener('keydown', () => (isByKey = true), true)
addEventListener('pointerdown', () => (isByKey = false), true)

let list: HTMLElement | null = null
const removals: (() => unknown)[] = []
let timer: ReturnType<typeof setTimeout> | undefined

function close() {
  clearTimeout(timer)
  removeEventListener('pointermove', wait)
  for (const remove of removals.splice(0)) remove()
  const moved = list!
  moved.style.pointerEvents = 'none'
  setTimeout(() => (moved.style.pointerEvents = ''), glance)
}
function wait() {
  clearTimeout(timer)
  if (list!.matches(':hover')) timer = setTimeout(close, rest)
  else close()
}

/**
 * Takes an entry from its list once it is decided. Under a hand, it stays in its place until then, greyed, until the hand has
 * left the list or has rested for a second: the next press hits what it was aimed at.
 */
export function dropDecided(entry: object, remove: () => unknown) {
  const element = places.get(toRaw(entry))
  const itsList = element?.closest<HTMLElement>('ul, table')
  if (isByKey || !itsList?.matches(':hover')) return remove()
  if (removals.length && itsList !== list) close()
  element!.style.minHeight = `${element!.offsetHeight}px` // its buttons may go
  element!.style.opacity = '0.4'
  element!.inert = true
  list = itsList
  removals.push(remove)
  addEventListener('pointermove', wait, { passive: true })
  wait()
}
