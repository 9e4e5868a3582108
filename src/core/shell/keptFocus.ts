import { nextTick } from 'vue'
import { watchScreen } from '@/core/router/currentPage'
import { getControlName } from './controlName'
import { focusOn, headings } from './focus'

const controls = 'a[href], button:enabled, input:enabled, select:enabled, textarea:enabled, [tabindex="0"]'
const findStops = (part: Element) =>
  [part as HTMLElement, ...part.querySelectorAll<HTMLElement>(controls)].filter(
    (each) => each.matches(controls) && each.tabIndex >= 0,
  )

/**
 * The heading of a list that has lost its last entry. Without one, as under a post, the next control there. A deleted
 * message stays, and says so itself.
 */
function findHeading(list: Element) {
  const isBehind = (stop: Element) => list.compareDocumentPosition(stop) & Node.DOCUMENT_POSITION_FOLLOWING
  for (let part: Element | null = list; part; part = part.parentElement) {
    if (part.matches('[role=listitem]')) return part as HTMLElement
    const element =
      part.querySelector<HTMLElement>(headings) ?? (part.matches('article, li') && findStops(part).find(isBehind))
    if (element) return element
  }
  return null
}

const writing = 'input, textarea, [role=textbox]'
/** Until the editor of a text is there, its box takes the focus. */
const waiting = '[tabindex="-1"]'

/** What a control does. Its name may also say to which entry, and what one sees of it doesn't. */
function getPurpose(control: Element | null) {
  const seen = control?.cloneNode(true) as Element | undefined
  for (const unseen of seen?.querySelectorAll('.visually-hidden') ?? []) unseen.remove()
  return control?.getAttribute('title') || seen?.textContent?.trim() || getControlName(control)
}

/**
 * Notes where an element stands. Once it is gone, this finds what has taken its place, or else the entry beside it, or
 * the heading of their list. Whoever goes through a list entry by entry goes on with the same control of the next.
 */
export function noteFocus(element: Element | null) {
  const field = element?.matches(writing) ? element.closest('.field') : null
  const way: { parent: Element; tag: string; next: Element | null; previous: Element | null }[] = []
  for (let each = element; each?.parentElement; each = each.parentElement) {
    const { parentElement, tagName, nextElementSibling, previousElementSibling } = each
    way.push({ parent: parentElement!, tag: tagName, next: nextElementSibling, previous: previousElementSibling })
  }
  return (pressed = element) => {
    // A plain field goes when the editor for its text is there.
    const successor = field?.isConnected && field.querySelector<HTMLElement>(`${writing}, ${waiting}`)
    if (successor) return successor
    const gap = way.find(({ parent }) => parent.isConnected)
    if (!gap || gap.parent.contains(document.body)) return document.querySelector<HTMLElement>('main')
    const { parent, tag, next, previous } = gap
    const follower = previous?.parentElement === parent ? previous.nextElementSibling : parent.firstElementChild
    const isSame = (stop: Element) => getPurpose(stop) === getPurpose(pressed)
    for (const beside of [follower, previous]) {
      const isReplacement = beside === follower && beside !== next
      if (beside?.parentElement !== parent || (beside.tagName !== tag && !isReplacement)) continue
      const stops = findStops(beside)
      if (stops.length) return stops.find(isSame) ?? stops[0]
    }
    return findHeading(parent)
  }
}

/** At the end of its way, as on the last page, a button can't be pressed any more: the one that leads back can. */
function findOtherWay(button: HTMLElement) {
  const ways = button.closest('[data-ways]')
  return ways?.querySelector<HTMLElement>('[aria-current]') ?? ways?.querySelector<HTMLElement>('button:enabled')
}

/**
 * What has the focus may go, as the row of a deleted record does: whoever moves by keyboard goes on beside it. A button
 * loses the focus also as its entry moves, or while its action runs, and all of a form while that is sent: they get it
 * back. A new screen has its own beginning.
 */
export function keepFocus() {
  let focused: HTMLElement | null = null
  /** Where the person has led the focus: an entry may lose its buttons first, and then go itself. */
  let pressed: HTMLElement | null = null
  let findNeighbour = noteFocus(null)
  let isSameScreen = watchScreen()
  const changes = new MutationObserver(async (seen) => {
    const lost = focused
    await nextTick() // for whoever knows a better place
    if (!lost || lost !== focused || !isSameScreen()) return
    const { activeElement } = document
    // Some browsers leave the focus on a button that is disabled until they draw the page.
    if (activeElement !== document.body && !(activeElement === lost && lost.matches(':disabled'))) return
    if (!lost.isConnected) {
      const before = pressed
      focusOn(findNeighbour(before))
      pressed = before
    } else if (lost.matches('button') || seen.some(({ attributeName }) => attributeName === 'inert')) {
      lost.focus({ preventScroll: true })
      if (lost.matches(':disabled')) focusOn(findOtherWay(lost))
    }
  })
  addEventListener('focusin', ({ target }) => {
    changes.disconnect()
    pressed = focused = target as HTMLElement
    changes.observe(focused, { attributeFilter: ['disabled'] })
    findNeighbour = noteFocus(focused)
    isSameScreen = watchScreen()
    for (let part = focused.parentElement; part; part = part.parentElement)
      changes.observe(part, { childList: true, attributeFilter: ['inert'] })
  })
  addEventListener('pointerdown', () => (focused = null), true)
}
