/**
 * A press is meant for what somebody has seen. Whoever presses twice, since nothing seemed to happen, may meet something
 * else: a dialog that has just opened, the page below one that has just closed, the next step. So what has come under the
 * finger since its last press rests for a moment, and so does what has got the focus by itself since the last Enter.
 *
 * - The same control counts each time, as an arrow, a like or "send" does. An entry without a key of its own says with
 *   `data-about` what it is about; an arrow that each page draws anew is the same one while its `data-way` is.
 * - What has been done takes no press until it has gone: `Modal` sees to that for dialogs, `act` for pages.
 */

import { Broadcast } from '@/core/dispatcher'
import { isLed } from '@/core/shell/focus'
import { isAtPost, keepGaps } from './gaps'

/** Sooner than this, nobody has seen what they press, in ms. */
const reaction = 500
/** Whoever waits for the next entry has seen it by then. */
const seeing = 250
/** What has been done leads back to where one was: whoever presses again doesn't want to begin anew. */
const goingBack = 1000
/** How long the answer to a press may take to change what lies there. */
const patience = 10_000
/** How far apart two presses of a finger on the same place may be, in px. */
const reach = 24

const controls =
  'a, button, input, select, textarea, summary, label, [contenteditable], [role=option], [role=treeitem], [data-backdrop]'

/** What a press there is about: the control, or nothing. */
function findMeant(target: Element | null) {
  const control = target?.closest<HTMLElement>(controls) ?? null
  const about = target?.closest('[data-about]')?.getAttribute('data-about')
  return { control: (control instanceof HTMLLabelElement && control.control) || control, about }
}
type Meant = ReturnType<typeof findMeant>
/** A dialog that comes late has a veil at first: this looks through it. */
function findAt({ x, y }: { x: number; y: number }) {
  const top = document.elementFromPoint(x, y)
  return top?.matches('[data-veil]') ? document.elementsFromPoint(x, y)[1] : top
}
const wayOf = ({ control }: Meant) => control?.dataset.way
const isSame = (one: Meant, other: Meant) =>
  (one.control === other.control || Boolean(wayOf(one) && wayOf(one) === wayOf(other))) && one.about === other.about

const getWord = ({ control }: Meant) => control?.textContent?.trim().split(/\s/)[0]

const drop = (event: Event) => {
  event.preventDefault()
  event.stopImmediatePropagation()
}

/** What has come under the finger since its last press. */
function guardPointer() {
  let last: {
    x: number
    y: number
    pressed: Meant
    /** Of the button of an entry: whoever goes through a list, as a moderator does, meets the same one of the next entry. */
    word?: string
    meant: Meant
    at: number
    hasBegun?: boolean
  } | null = null
  let rest: ReturnType<typeof setTimeout> | undefined
  let frame = 0
  /** The press under way is meant for nothing here. */
  let isDropped = false
  const isNear = ({ clientX, clientY }: MouseEvent) =>
    last !== null && Math.hypot(clientX - last.x, clientY - last.y) < reach

  /** What was asked first has begun only after its question has closed. In a list, the next entry comes at once. */
  function endRest() {
    const isNext = last?.word !== undefined && last.word === getWord(last.meant)
    const left = last?.hasBegun && !isNext ? last.at + goingBack - performance.now() : 0
    if (left > 0) return void (rest = setTimeout(endRest, left))
    rest = undefined
    watch()
  }
  function watch() {
    cancelAnimationFrame(frame)
    if (!last || rest) return
    if (performance.now() > last.at + patience) return forget()
    const now = findMeant(findAt(last))
    const hasCome = now.control && ![last.pressed, last.meant].some((known) => isSame(now, known))
    last.meant = now
    if (hasCome) rest = setTimeout(endRest, isAtPost() ? seeing : reaction)
    else frame = requestAnimationFrame(watch)
  }
  function forget() {
    clearTimeout(rest)
    cancelAnimationFrame(frame)
    rest = undefined
    last = null
  }

  addEventListener(
    'pointerdown',
    (event) => {
      if (isNear(event)) watch()
      else forget()
      isDropped = last !== null && rest !== undefined && !isSame(findMeant(event.target as Element), last.pressed)
      if (isDropped) drop(event)
    },
    true,
  )
  for (const type of ['mousedown', 'mouseup', 'pointerup', 'dblclick'])
    addEventListener(type, (event) => isDropped && drop(event), true)
  addEventListener(
    'click',
    (event) => {
      const { detail, target, clientX: x, clientY: y } = event
      if (!detail) return // a key, or a program that helps somebody
      if (isDropped) return drop(event)
      forget()
      const pressed = findMeant(target as Element)
      const word = pressed.control?.closest('[role=dialog]') ? undefined : getWord(pressed)
      last = { x, y, pressed, word, meant: pressed, at: performance.now() }
      frame = requestAnimationFrame(watch)
    },
    true,
  )
  Broadcast.addListener('press:begun', () => last && (last.hasBegun = true))
  // The second half of a double click would mark a word of whatever text has come there.
  addEventListener('mousedown', (event) => {
    if (event.detail > 1 && last?.pressed.control && !isSame(findMeant(event.target as Element), last.pressed))
      event.preventDefault()
  })
  addEventListener('pointermove', (event) => last && !isNear(event) && forget(), { passive: true })
  // Somebody moves the page or writes, and sees what comes.
  for (const type of ['wheel', 'pointercancel', 'keydown', 'input'])
    addEventListener(type, forget, { passive: true, capture: true })
}

/** What a second click would close again, or open twice, takes one. */
function dropSecondClicks() {
  const takesOne = 'button[aria-expanded], a[target=_blank]'
  let first: MouseEvent | null = null
  const isSecond = ({ detail, timeStamp, target }: MouseEvent) =>
    first !== null &&
    (target as Element).closest(takesOne)?.contains(first.target as Element) &&
    // Some phones count every tap as a first one.
    (detail > 1 || (timeStamp - first.timeStamp < 350 && matchMedia('(pointer: coarse)').matches))
  addEventListener(
    'click',
    (event) => {
      if (!event.detail) return
      if (isSecond(event)) drop(event)
      else first = event
    },
    true,
  )
}

/** What somebody can reach by now. */
const findReachable = () =>
  new WeakSet<EventTarget>(document.querySelectorAll(`:is(${controls}, [tabindex]):not([inert] *)`))

function guardKeys() {
  /** A blank in a text is a letter. */
  const isPress = ({ key, target }: KeyboardEvent) =>
    key === 'Enter' ||
    (key === ' ' &&
      !(target as Element).matches('input:not([type=checkbox], [type=radio]), textarea, [contenteditable]'))
  /** What was pressed last, by whatever hand, and before that. */
  let before: EventTarget | null = null
  let last: EventTarget | null = null
  let pressedAt = -Infinity
  /** At the last press, or where the focus has rested. Programs that help people lead them there without a key. */
  let reachable = new WeakSet<EventTarget>()
  /** Whether nothing else was done since the last press of a key. */
  let isStill = false
  let arrivedAt = 0
  let isDropped = false

  function note(target: EventTarget | null) {
    pressedAt = performance.now()
    reachable = findReachable()
    if (target === last) return
    before = last
    last = target
  }
  /** What somebody hasn't chosen rests until they can have noticed it. */
  function getRestEnd(target: EventTarget) {
    if (reachable.has(target) && !isLed(target)) return 0
    return target === before ? Math.max(pressedAt + goingBack, arrivedAt + seeing) : arrivedAt + reaction
  }
  addEventListener(
    'focusin',
    () => {
      arrivedAt = performance.now()
      // Whoever is led on from there without a key has met by then what came with it, as the answers to a question.
      const there = findReachable()
      setTimeout(() => (reachable = there), reaction)
    },
    true,
  )
  // Words may also be dictated, pasted or put together.
  for (const type of ['pointerdown', 'input']) addEventListener(type, () => (isStill = false), true)
  addEventListener('click', ({ detail, target }) => detail && note((target as Element).closest(controls)), true)
  addEventListener(
    'keydown',
    (event) => {
      const { target, repeat, timeStamp } = event
      if (!isPress(event)) return void (isStill = false)
      // A busy browser leaves the focus in what has become inert until it draws its next frame.
      const isInert = (target as Element).closest('[inert]') !== null
      isDropped = isInert || (isStill && target !== last && (repeat || timeStamp < getRestEnd(target!)))
      if (isDropped) return drop(event)
      note(target)
      isStill = true
    },
    true,
  )
  addEventListener('keyup', (event) => isDropped && isPress(event) && drop(event), true)
}

export function guardPresses() {
  keepGaps()
  guardPointer()
  dropSecondClicks()
  guardKeys()
}
