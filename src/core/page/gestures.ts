import { Config } from '@/core/config/config'
import { later } from '@/core/later'
import { closeTop } from '@/core/modal/closeTop'
import { Top } from '@/core/shell/top'
import { keepPageFromFiles } from './droppedFiles'

interface Swipe {
  from: { x: number; y: number }
  to: { x: number; y: number }
}

const isScrollable = (target: EventTarget | null) => {
  for (let element = target as HTMLElement | null; element; element = element.parentElement)
    if (element.scrollHeight > element.clientHeight + 1 && /auto|scroll/.test(getComputedStyle(element).overflowY))
      return true
  return false
}

/** What a swipe means: from the left edge to the right goes back, a long vertical one closes the top dialog. */
export function readSwipe({ from, to }: Swipe, { width, height }: { width: number; height: number }) {
  const across = to.x - from.x
  const along = Math.abs(to.y - from.y)
  if (along > Math.abs(across)) return along > height / 3 ? 'close' : null
  return across > 0 && along <= 100 && from.x < 100 && to.x > width / 3 ? 'back' : null
}

const position = ({ clientX, clientY }: Touch) => ({ x: clientX, y: clientY })

function listenToSwipes() {
  let from: Swipe['from'] | null = null
  const begin = ({ touches }: TouchEvent) => (from = touches.length === 1 ? position(touches[0]) : null)
  const end = ({ changedTouches, target }: TouchEvent) => {
    if (!from) return
    const meaning = readSwipe({ from, to: position(changedTouches[0]) }, { width: innerWidth, height: innerHeight })
    from = null
    if (meaning === 'back' && Top.hasBackButton()) Top.backButtonClicked()
    // Whoever scrolls a long text doesn't want to close it.
    if (meaning === 'close' && !isScrollable(target)) later(closeTop)
  }
  addEventListener('touchstart', begin, { passive: true })
  addEventListener('touchend', end, { passive: true })
}

/**
 * Keys that put a word together, as in Chinese, belong to the keyboard: Enter then sends nothing, anywhere. Safari tells of
 * the last one when the word has ended, and marks it by its code alone.
 */
function leaveComposing() {
  const leave = (event: KeyboardEvent) => {
    const isComposing = event.isComposing || event.keyCode === 229
    if (isComposing && event.key !== 'Unidentified') event.stopImmediatePropagation()
  }
  addEventListener('keydown', leave, true)
}

/** A component that handles Escape itself, such as a list below a field, stops the key from getting here. */
export function listenToEscape() {
  addEventListener('keydown', (event) => {
    if (event.key === 'Escape' && !event.defaultPrevented) closeTop()
  })
}

/** What a click is about: the control under it, or else the dialog. Texts and pictures stand for themselves. */
function findPressed(target: Element) {
  const control = target.closest<HTMLElement>(
    'a, button, input, select, textarea, summary, label, [contenteditable], [role=option], [role=treeitem], [role=dialog], [data-backdrop]',
  )
  return (control instanceof HTMLLabelElement && control.control) || control
}

/**
 * Whoever double-clicks means one click. The second one counts only on what the first one was on: something else may have
 * come under the pointer by then. So a list gives its entries keys of their own, or says with `data-about` what an entry is
 * about. An arrow that each page draws anew is the same one while its `data-way` is. What a second click would close again,
 * or open twice, takes only one.
 */
export function dropSecondClicks() {
  const takesOne = '[data-backdrop], button[aria-expanded], a[target=_blank]'
  interface Press {
    event: MouseEvent
    target: Element
    pressed: Element | null
    about: string | null | undefined
  }
  let first: Press | undefined
  let isDropped = false
  const drop = (event: Event) => {
    event.preventDefault()
    event.stopPropagation()
  }
  const isSecond = ({ detail, timeStamp, clientX, clientY }: MouseEvent, { event }: Press) =>
    Math.hypot(clientX - event.clientX, clientY - event.clientY) < 30 &&
    // Some phones count every tap as a first one.
    (detail > 1 || (timeStamp - event.timeStamp < 350 && matchMedia('(pointer: coarse)').matches))
  const wayOf = ({ pressed }: Press) => pressed?.getAttribute('data-way')
  const isOnSame = (press: Press, before: Press) =>
    (press.pressed === before.pressed || (wayOf(press) && wayOf(press) === wayOf(before))) &&
    press.about === before.about &&
    (press.pressed ? !press.pressed.matches(takesOne) : before.target.isConnected)
  const listen = (event: MouseEvent) => {
    if (!event.detail) return // a key, or a program that helps somebody
    const target = event.target as Element
    const about = target.closest('[data-about]')?.getAttribute('data-about')
    const press = { event, target, pressed: findPressed(target), about }
    isDropped = Boolean(first && isSecond(event, first) && !isOnSame(press, first))
    if (isDropped) drop(event)
    else first = press
  }
  addEventListener('click', listen, true)
  addEventListener('dblclick', (event) => isDropped && drop(event), true)
}

/**
 * Safari on Macs gives a pressed button no focus. What closes once the focus has left it would stay open, and a dialog
 * wouldn't lead back to its button.
 */
export function focusPressedButtons() {
  if (!Config.isSafari || Config.isMobileOS) return
  addEventListener('mousedown', (event) => {
    const button = (event.target as Element).closest<HTMLElement>('button:not(:disabled)')
    if (!button || event.defaultPrevented || button.closest('[draggable=true]')) return
    event.preventDefault() // Safari would take the focus away again
    button.focus({ preventScroll: true })
  })
}

export function listenToGestures() {
  leaveComposing()
  listenToSwipes()
  listenToEscape()
  dropSecondClicks()
  focusPressedButtons()
  keepPageFromFiles()
}
