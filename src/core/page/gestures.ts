import { Config } from '@/core/config/config'
import { later } from '@/core/later'
import { closeTop } from '@/core/modal/closeTop'
import { Top } from '@/core/shell/top'
import { keepPageFromFiles } from './droppedFiles'
import { guardPresses } from './presses'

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
  guardPresses()
  focusPressedButtons()
  keepPageFromFiles()
}
