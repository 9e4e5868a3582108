import { later } from '@/core/later'
import { closeTop, hasOpen } from '@/core/modal/closeTop'
import { Top } from '@/core/shell/top'
import { isZoomed } from './keyboardSpace'

interface Swipe {
  from: { x: number; y: number }
  to: { x: number; y: number }
}

/** What a swipe means: from the left edge to the right goes back, a long vertical one closes the top dialog. */
export function readSwipe({ from, to }: Swipe, { width, height }: { width: number; height: number }) {
  const across = to.x - from.x
  const along = Math.abs(to.y - from.y)
  if (along > Math.abs(across)) return along > height / 3 ? 'close' : null
  return across > 0 && along <= 100 && from.x < 100 && to.x > width / 3 ? 'back' : null
}

/** The element under the finger, and those around it. The event's own target hides what lies in a shadow root. */
const getPath = (event: TouchEvent) => event.composedPath().filter((each) => each instanceof Element)

const isScrollable = (path: Element[]) =>
  path.some(
    (element) =>
      element.scrollHeight > element.clientHeight + 1 && /auto|scroll/.test(getComputedStyle(element).overflowY),
  )

/** Whether a finger that goes to the right can move something: a row that has been scrolled, or what follows the finger itself. */
const movesSideways = (path: Element[]) =>
  path[0].matches('[type=range], video, audio') ||
  path.some((element) => {
    const { overflowX, touchAction } = getComputedStyle(element)
    const scrolls = element.matches('input') || /auto|scroll/.test(overflowX)
    return (scrolls && element.scrollLeft > 0) || !/auto|manipulation|pan-x/.test(touchAction || 'auto')
  })

/** Whether somebody is writing here: their finger moves the caret, or chooses words. */
const isWriting = (target: Element) => {
  const focused = document.activeElement
  return Boolean(focused?.matches('input, textarea, [contenteditable=true]') && focused.contains(target))
}

/**
 * Notes where a finger begins. The returned function tells whether it has moved, or chosen, something there: then its way
 * means nothing else.
 */
function watchFinger(path: Element[]) {
  const [target] = path
  const { left, top } = target.getBoundingClientRect()
  const isTaken = isWriting(target)
  const isSideways = isTaken || movesSideways(path)
  const words = String(getSelection())
  return (meaning: 'back' | 'close') => {
    const now = target.getBoundingClientRect()
    const moved = meaning === 'back' ? now.left - left : now.top - top
    const selected = String(getSelection())
    return Math.abs(moved) > 1 || (selected && selected !== words) || (meaning === 'back' ? isSideways : isTaken)
  }
}

export function listenToSwipes() {
  let begun: { from: Swipe['from']; hadOpen: boolean; isTaken: ReturnType<typeof watchFinger> } | null = null
  const position = ({ clientX, clientY }: Touch) => ({ x: clientX, y: clientY })
  const forget = () => (begun = null)
  const begin = (event: TouchEvent) =>
    (begun =
      event.touches.length === 1 && !isZoomed() // else it only moves the page
        ? { from: position(event.touches[0]), hadOpen: hasOpen(), isTaken: watchFinger(getPath(event)) }
        : null)
  const move = ({ defaultPrevented }: TouchEvent) => defaultPrevented && forget()
  const end = (event: TouchEvent) => {
    if (!begun) return
    const { from, hadOpen, isTaken } = begun
    forget()
    // Of the screen, not of what the keyboard leaves: there, a third is what somebody scrolls a list by.
    const meaning = readSwipe(
      { from, to: position(event.changedTouches[0]) },
      { width: innerWidth, height: screen.height },
    )
    if (!meaning || isTaken(meaning)) return
    // Whoever scrolls a long text doesn't want to close it.
    if (meaning === 'close') return void (isScrollable(getPath(event)) || later(closeTop))
    // What lies over the page has a way out of its own.
    if (!hadOpen && !hasOpen() && Top.hasBackButton()) Top.backButtonClicked()
  }
  addEventListener('touchstart', begin, { passive: true })
  addEventListener('touchmove', move, { passive: true })
  addEventListener('touchend', end, { passive: true })
  addEventListener('touchcancel', forget)
}
