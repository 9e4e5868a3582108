import { onBeforeUnmount, onMounted, type Ref } from 'vue'
import { openPopups } from '@/core/modal/popups'

const gap = 4
const margin = 8
/** Room for some entries: less would hide the rest of a list. */
const enough = 240

/** The part of the screen that an on-screen keyboard leaves. */
function getVisibleArea() {
  const { offsetTop: top = 0, height = innerHeight } = window.visualViewport ?? {}
  return { top: top + margin, bottom: top + height - margin }
}

/**
 * Under its anchor, or above it where there is more room: above the line that is typed, which comes after what is chosen.
 * What comes next below stays free if there is room for both.
 */
function place(anchor: HTMLElement, popup: HTMLElement, next?: Element | null) {
  const { bottom, left, width, ...box } = anchor.getBoundingClientRect().toJSON() as DOMRect
  const line = anchor.querySelector('input')?.getBoundingClientRect().top ?? 0
  const top = Math.max(box.top, line - gap)
  const area = getVisibleArea()
  const above = top - area.top - gap
  let below = area.bottom - bottom - gap
  popup.style.maxHeight = ''
  popup.style.minWidth = `${width}px`
  const { offsetHeight: wanted, offsetWidth } = popup
  const untilNext = next ? next.getBoundingClientRect().top - bottom - 2 * gap : -1
  if (untilNext >= 0 && Math.max(untilNext, above) >= enough) below = Math.min(below, untilNext)

  const staysAbove = popup.style.top === 'auto' && wanted <= above // also once its entries have become few
  // A list scrolls, and grows with the first answer: it stays where it has room for some entries.
  const needed = popup.querySelector('[role=listbox]') ? enough : wanted
  const isBelow = !staysAbove && (needed <= below || below >= above)
  // It grows away from its anchor.
  popup.style.maxHeight = `${Math.max(isBelow ? below : above, 80)}px`
  popup.style.top = isBelow ? `${bottom + gap}px` : 'auto'
  popup.style.bottom = isBelow ? 'auto' : `${innerHeight - top + gap}px`
  popup.style.left = `${Math.max(margin, Math.min(left, innerWidth - margin - offsetWidth))}px`
}

/**
 * Keeps an element with `popover="manual"` beside its anchor and above everything, dialogs included. With `getNext`, it
 * leaves free what one presses after it. `close` is for the browser's back button.
 */
export function usePopup(
  getAnchor: () => HTMLElement,
  popup: Readonly<Ref<HTMLElement | null>>,
  close: () => void,
  getNext?: () => Element | null | undefined,
) {
  let before = ''
  let frame = 0
  const update = () => popup.value && place(getAnchor(), popup.value, getNext?.())
  const resize = new ResizeObserver(update)

  /**
   * What is ticked may make the field higher: the list stays where it is for the hand that goes on to the next entry, or to
   * what lies beside the list.
   */
  let isAtHand = false
  function noteHand({ type, target }: Event) {
    const isInside = target instanceof Node && popup.value!.contains(target)
    if (!type.startsWith('pointer')) isAtHand &&= type === 'scroll' && isInside
    else if (isInside) isAtHand = true
  }
  const hands = ['pointermove', 'pointerdown', 'wheel', 'scroll', 'keydown', 'resize']

  /** Nothing tells that a field has moved, be it by scrolling or because something has appeared above it. */
  function follow() {
    const { x, y, width, height } = getAnchor().getBoundingClientRect()
    const now = [x, y, width, height, innerWidth, getVisibleArea().bottom].join()
    if (now !== before && !isAtHand) {
      update()
      before = now
    }
    frame = requestAnimationFrame(follow)
  }

  onMounted(() => {
    openPopups.add(close)
    getAnchor().scrollIntoView({ block: 'nearest' }) // from below the buttons that stay in view
    popup.value!.showPopover?.()
    follow()
    resize.observe(popup.value!)
    for (const type of hands) addEventListener(type, noteHand, { passive: true, capture: true })
  })
  onBeforeUnmount(() => {
    openPopups.delete(close)
    cancelAnimationFrame(frame)
    resize.disconnect()
    for (const type of hands) removeEventListener(type, noteHand, true)
  })
}
