/**
 * A press is meant for what somebody has seen. Whoever presses twice, since nothing seemed to happen, may meet something
 * else by then: a dialog that has just opened, the page below one that has just closed, the next step. So another press at
 * the same place, or of Enter where the page itself has moved the focus, counts on something else only once that has been
 * there for a moment. The same control counts each time, and a held Enter presses once.
 *
 * What a press is for is the control, unless `data-about` says more: on the button of the next step, which stays, and on an
 * arrow that each week draws anew.
 *
 * Where a colleague's comment or message moves others, a press is for what lay there a glance ago: see `expectMove`.
 *
 * What has been done takes no press until it has gone: `Modal` sees to that for dialogs, `act` for pages.
 */

import { wait } from '@/core/later'
import { getLedAt } from '@/core/shell/focus'
import { isDoubled } from './doubleClicks'
import { glance } from './glance'

/** How long the answer to a press may take to change what lies there, in ms. */
const patience = 10_000
/** How often the page is looked at meanwhile, in ms; less and less often. */
const pace = 50
/** How far apart two presses of a finger on the same place may be, in px. */
const reach = 24

const controls =
  'a, button, input, select, textarea, summary, label, [contenteditable], [role=option], [role=treeitem], [data-backdrop]'

/** What a press there is for. */
function findMeant(target?: Element | null) {
  const control = target?.closest<HTMLElement>(controls)
  const about = target?.closest('[data-about]')?.getAttribute('data-about')
  return about ?? ((control instanceof HTMLLabelElement && control.control) || control)
}
type Meant = ReturnType<typeof findMeant>

const drop = (event: Event) => {
  event.preventDefault()
  event.stopImmediatePropagation()
}

/** What a second click would close again, or open twice, takes one of a double click. */
const takesOne = 'button[aria-expanded], a[target=_blank]'

/** What lies there. A dialog that comes late has a veil at first: this looks through it. */
function findAt({ x, y }: { x: number; y: number }) {
  const top = document.elementFromPoint(x, y)
  return findMeant(top?.matches('[data-veil]') ? document.elementsFromPoint(x, y)[1] : top)
}

/** Where the controls in sight lay before each of the latest moves. */
let moves: { at: number; places: Map<Element, DOMRect> }[] = []

/** Where one can press it: the rows that a list has scrolled away lie under what is beside it. */
function findPlace(control: Element) {
  const place = control.getBoundingClientRect()
  const list = control.matches('[role=option]') && control.closest('[role=listbox]')?.getBoundingClientRect()
  if (!list) return place
  const top = Math.max(place.top, list.top)
  return new DOMRect(place.x, top, place.width, Math.max(0, Math.min(place.bottom, list.bottom) - top))
}

/** Called before something comes or goes by itself that moves what people press. What answers their own press does not. */
export function expectMove() {
  const at = performance.now()
  moves = moves.filter((move) => move.at > at - glance)
  if (moves.length && moves.at(-1)!.at > at - pace) return
  const inSight = [...document.querySelectorAll(controls)].flatMap((control) => {
    // To measure what isn't drawn yet, the browser would have to draw it.
    if (control.checkVisibility?.({ contentVisibilityAuto: true }) === false) return []
    const place = findPlace(control)
    return place.height && place.bottom > 0 && place.top < innerHeight ? [[control, place] as const] : []
  })
  moves.push({ at, places: new Map(inSight) })
}

/** Whether this has come there so lately that the press is for what lay there before. */
function hasJustCome({ target, clientX: x, clientY: y, timeStamp }: PointerEvent) {
  const control = (target as Element).closest(controls)
  const seen = moves.find(({ at }) => at > timeStamp - glance)
  // Where `holdStill` sees to it, the press goes to what lay there.
  if (!control || !seen || control.closest('[data-still]')) return false
  const held = [...seen.places].filter(
    ([, { left, right, top, bottom }]) => x >= left && x <= right && y >= top && y <= bottom,
  )
  // A list lies over the page. Where it has got shorter, the press was for what it had there.
  const [option] = held.findLast(([each]) => each.matches('[role=option]')) ?? []
  return option ? option !== control : !held.some(([each]) => each === control)
}

function guardPointer() {
  /** The last press, and what has lain there since when. */
  let last: { x: number; y: number; at: number; pressed: Meant; now: Meant; since: number } | null = null
  let isDropped = false

  const forget = () => (last = null)
  function look() {
    if (!last) return
    const now = findAt(last)
    if (now !== last.now) Object.assign(last, { now, since: performance.now() })
  }
  async function watch(press: typeof last) {
    while (last === press && performance.now() < press!.at + patience) {
      look()
      await wait(Math.max(pace, (performance.now() - press!.at) / 50))
    }
    if (last === press) forget()
  }

  for (const type of ['pointermove', 'pointerdown'] as const)
    addEventListener(
      type,
      ({ clientX, clientY }) => last && Math.hypot(clientX - last.x, clientY - last.y) > reach && forget(),
      { passive: true, capture: true },
    )
  addEventListener(
    'pointerdown',
    (event) => {
      look()
      const { target, timeStamp } = event
      const isOther = last !== null && findMeant(target as Element) !== last.pressed
      isDropped = (isOther && timeStamp < last!.since + glance) || hasJustCome(event)
    },
    true,
  )
  for (const type of ['pointerdown', 'mousedown', 'mouseup', 'pointerup', 'dblclick'])
    addEventListener(type, (event) => isDropped && drop(event), true)
  addEventListener(
    'click',
    (event) => {
      const { detail, target, clientX: x, clientY: y } = event
      if (!detail) return // a key, or a program that helps somebody
      const pressed = findMeant(target as Element)
      const isAgain = last?.pressed === pressed && isDoubled()
      if (isDropped || (isAgain && (target as Element).closest(takesOne))) return drop(event)
      last = { x, y, at: performance.now(), pressed, now: pressed, since: -Infinity }
      moves = []
      void watch(last)
    },
    true,
  )
  // Somebody moves the page or writes, and sees what comes.
  for (const type of ['wheel', 'pointercancel', 'keydown', 'input'])
    addEventListener(type, forget, { passive: true, capture: true })
  for (const type of ['wheel', 'pointercancel'])
    addEventListener(type, () => (moves = []), { passive: true, capture: true })
}

function guardKeys() {
  const isWriting = (target: Element) =>
    target.matches('input:not([type=checkbox], [type=radio]), textarea, [contenteditable]')
  /** A blank in a text is a letter, and beside all controls it turns the page. */
  const isPress = ({ key, target }: KeyboardEvent) =>
    key === 'Enter' || (key === ' ' && (target as Element).matches(controls) && !isWriting(target as Element))
  /** What the last key has pressed, unless something else was done since. */
  let last: EventTarget | null = null
  let isDropped = false
  // Words may also be dictated, pasted or put together.
  for (const type of ['pointerdown', 'input']) addEventListener(type, () => (last = null), true)
  addEventListener(
    'keydown',
    (event) => {
      const { key, repeat, timeStamp } = event
      const target = event.target as Element
      if (!isPress(event)) return void (last = null)
      const isOther = last !== null && last !== target
      // A held blank presses once by itself, as it is released.
      if (repeat && key === ' ' && !isOther) return isDropped ? drop(event) : event.stopImmediatePropagation()
      isDropped =
        // A busy browser leaves the focus in what has become inert until it draws its next frame.
        target.closest('[inert]') !== null ||
        // In a text, it begins one line after the other.
        (repeat && (isOther || !target.matches('textarea, [contenteditable]'))) ||
        (isOther && timeStamp < getLedAt(target) + glance)
      if (isDropped) drop(event)
      else last = target
    },
    true,
  )
  addEventListener('keyup', (event) => isDropped && isPress(event) && drop(event), true)
}

export function guardPresses() {
  guardPointer()
  guardKeys()
}
