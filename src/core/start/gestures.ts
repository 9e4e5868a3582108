import { Config } from '@/core/config/config'
import { later } from '@/core/later'
import { closeTop } from '@/core/modal/closeTop'
import { Top } from '@/core/shell/top'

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

/** A component that handles Escape itself, such as a list below a field, stops the key from getting here. */
export function listenToEscape() {
  addEventListener('keydown', (event) => {
    if (event.key === 'Escape' && !event.defaultPrevented && !event.isComposing) closeTop()
  })
}

/**
 * Whoever double-clicks means one click. The second one doesn't count on a dialog that the first has opened, nor on what
 * one that it has closed lay upon. Backdrops and buttons that open something would close it again.
 */
export function dropSecondClicks() {
  const closing = '[data-backdrop], button[aria-expanded]'
  let first: { event: MouseEvent; layer: Element | null } | undefined
  /** Some phones count every tap as a first one. */
  const isQuickTap = ({ timeStamp, x, y }: MouseEvent, { event }: { event: MouseEvent }) =>
    timeStamp - event.timeStamp < 350 &&
    Math.hypot(x - event.x, y - event.y) < 30 &&
    matchMedia('(pointer: coarse)').matches
  const listen = (event: MouseEvent) => {
    if (!event.detail) return // a key
    const layer = (event.target as Element).closest(`[role=dialog], ${closing}`)
    const isSecond = first && (event.detail > 1 || isQuickTap(event, first))
    if (!isSecond || (layer === first!.layer && !layer?.matches(closing))) return void (first = { event, layer })
    event.preventDefault()
    event.stopPropagation()
  }
  addEventListener('click', listen, true)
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
  listenToSwipes()
  listenToEscape()
  dropSecondClicks()
  focusPressedButtons()
}
