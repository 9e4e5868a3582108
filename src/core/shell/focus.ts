import { nextTick } from 'vue'

export const headings = 'h1, h2, h3, h4, h5, h6'

/** Where a screen begins, and what of it scrolls: an area with a menu of its own names what comes after that. */
export const findBeginning = (content: HTMLElement | null) =>
  content?.querySelector<HTMLElement>('[data-after-menu]') ?? content

/** Where the page itself has led the focus, and not the person, and when. */
let led: Element | null = null
let ledAt = 0
export const getLedAt = (element: EventTarget | null) => (element === led ? ledAt : -Infinity)

/** Takes the focus to a control, or to a text that one reads from there. */
export function focusOn(element?: HTMLElement | null) {
  if (!element) return
  led = element
  ledAt = performance.now()
  // An editor can have it already, and would leave the way of the Tab key.
  if (element.tabIndex < 0 && !element.isContentEditable) element.tabIndex = -1
  const caret = getSelection()!
  const isLost = element.isContentEditable && !element.contains(caret.anchorNode)
  element.focus({ preventScroll: true })
  if (isLost) caret.setPosition(element, element.childNodes.length) // the browser would begin at the start
}

/** Keeps an entry in sight that somebody moves: the browser doesn't scroll to what has the focus already. */
export function focusMoved(control?: HTMLElement | null) {
  focusOn(control)
  control?.scrollIntoView({ block: 'nearest' })
}

/**
 * The next step of something is about to be drawn: whoever doesn't see it hears its heading, or what is marked with
 * `data-start`, and goes on from there. A step that takes the focus by itself keeps it.
 */
export async function beginStep(getStep: () => HTMLElement | null | undefined) {
  const before = document.activeElement
  await nextTick()
  const { activeElement } = document
  const step = getStep()
  if (!step || (activeElement !== before && activeElement !== document.body)) return
  focusOn(
    step.querySelector<HTMLElement>('[data-start]') ?? step.querySelector<HTMLElement>(`${headings}, legend`) ?? step,
  )
}
