import { getEntryId, getShownEntryId, isReload, isReturn, isSameList, keepsScreen } from '@/core/router/history'
import { isSilent } from '@/core/router/moves'
import { router } from '@/core/router/router'
import { getControlName } from '@/core/shell/controlName'
import { findBeginning, focusOn } from '@/core/shell/focus'
import { Top } from '@/core/shell/top'
import { ofPerson, onPersonChange } from '@/core/user/person'

/** How a page was left. */
interface Left {
  /** How far each of its areas was scrolled. */
  scrolled: number[]
  focused: Focused | null
  /** A control in sight, and its place on the screen: what stands above it may have another height by then. */
  seen: { control: Focused; top: number } | null
}

interface Identity {
  name: string
  /** Where it leads, if it is a link. */
  href?: string
  /** The post or the row that it belongs to: many have the same controls, and long lists draw only some of them. */
  record?: string
}

interface Focused extends Identity {
  tag: string
  /** No other one is called so, in this record and to this address. */
  isOnly: boolean
  /** The words that it begins with: counts and times behind them change. */
  start: string
  /** Among the controls of its kind. */
  place: number
  /** With so many of them there, it has gone if none is like it. */
  least: number
  /** Its page is loaded again, perhaps because its entry was deleted. */
  mayGo: boolean
  /** In the last entry of a list, the same control of the entry before. */
  previous: Identity | null
}

const capacity = 30
const pages = ofPerson(new Map<string, Left>())
/** The page that one is coming back to. */
let goal: Left | null = null
/** Only a part of the page has been left: the rest of it is there, scrolled for that part. */
let isPartOpen = false
let stop = () => {}
onPersonChange(() => {
  stop()
  goal = null
  isPartOpen = false
})

const entries = 'li, tr, article'
const getContent = () => document.querySelector<HTMLElement>('#content')
/** Whoever comes to a screen by keyboard stands there, and on no control yet. */
const isBeginning = (element: Element | null, content: HTMLElement) =>
  element === content || element === findBeginning(content)
/** Wide tables scroll in a frame of their own. */
const getAreas = (content: Element) => [content, ...content.querySelectorAll('.scrollable, .scroller')]

function getStart(control: Element) {
  const texts = document.createTreeWalker(control, NodeFilter.SHOW_TEXT)
  while (texts.nextNode()) {
    const words = texts.currentNode.textContent!.trim()
    if (words) return words
  }
  return ''
}

function getRecord(control: Element) {
  const { post, record } = control.closest<HTMLElement>('[data-post], [data-record]')?.dataset ?? {}
  return post ?? record
}
const identify = (control: Element): Identity => ({
  name: getControlName(control)!,
  href: (control as HTMLAnchorElement).href,
  record: getRecord(control),
})
const isExactly = ({ name, href, record }: Identity) =>
  function (control: Element) {
    const isAlike = getControlName(control) === name && (control as HTMLAnchorElement).href === href
    return isAlike && getRecord(control) === record
  }

/** The control itself, or its title: a picture that leads to the same page has no name of its own. */
function findNamed(control: Element | null | undefined, content: HTMLElement) {
  if (!control || isBeginning(control, content) || !content.contains(control)) return null
  const isTitle = (link: HTMLAnchorElement) =>
    link.href === (control as HTMLAnchorElement).href && Boolean(getControlName(link))
  return getControlName(control) ? control : [...content.querySelectorAll('a')].find(isTitle)
}

function describe(control: Element, content: Element, mayGo = false): Focused {
  const controls = [...content.querySelectorAll(control.tagName)]
  const entry = mayGo ? control.closest(entries) : null
  const going = [...(entry?.querySelectorAll(control.tagName) ?? [])]
  const before = entry?.nextElementSibling ? null : entry?.previousElementSibling
  const previous = before?.querySelectorAll(control.tagName)[going.indexOf(control)]
  const identity = identify(control)
  return {
    ...identity,
    tag: control.tagName,
    isOnly: controls.filter(isExactly(identity)).length === 1,
    start: getStart(control),
    place: controls.indexOf(control),
    least: controls.length - (going.length || 1), // all controls of an entry go together
    mayGo,
    previous: previous ? identify(previous) : null,
  }
}

/** Of several that are called the same, only their order tells which one it is: all have to be there. */
function findSame(left: Focused, controls: HTMLElement[]) {
  const { isOnly, place, least } = left
  if (!isOnly && controls.length < least) return
  const isSame = isExactly(left)
  return controls.slice(0, place + 1).findLast(isSame) ?? controls.find(isSame)
}

const findAlike = ({ tag }: Focused, content: Element) => [...content.querySelectorAll<HTMLElement>(tag)]

/** The same control, or once all are there, the one that has changed meanwhile or that has taken its place. */
function find(left: Focused, content: Element) {
  const { name, href, record, isOnly, start, place, least, mayGo, previous } = left
  const controls = findAlike(left, content)
  const same = findSame(left, controls)
  if (same) return same
  const isComplete = controls.length >= least
  // Its list shows, and ends with the entry before: what follows belongs to something else.
  const last = (isOnly || isComplete) && previous && controls.find(isExactly(previous))
  if (last && !last.closest(entries)?.nextElementSibling) return last
  if (!isComplete) return undefined
  const ofRecord = record ? controls.filter((control) => getRecord(control) === record) : controls
  const called = ofRecord.find((control) => getControlName(control) === name)
  const leading = href && ofRecord.find((control) => (control as HTMLElement & { href?: string }).href === href)
  const alike = start ? ofRecord.filter((control) => getStart(control) === start) : []
  const successor = called ?? (leading || (alike.length === 1 ? alike[0] : controls[place]))
  return successor ?? (mayGo ? content.querySelector('h1') : null)
}

const getTop = (control: Element) => control.getBoundingClientRect().top

/** A column that stays in sight stands where it does however far the page is scrolled. */
function isSticky(control: Element) {
  for (let part: Element | null = control; part; part = part.parentElement)
    if (getComputedStyle(part).position === 'sticky') return true
  return false
}

function findSeen(content: HTMLElement) {
  const { left, width, top, height } = content.getBoundingClientRect()
  const { activeElement: pressed } = document
  const isInSight = pressed && getTop(pressed) > top && getTop(pressed) < top + height
  const parts = [0.4, 0.5, 0.3, 0.6, 0.2, 0.7, 0.8]
  const near = parts.map((part) => document.elementFromPoint(left + width / 2, top + height * part))
  for (const hit of [isInSight ? pressed : null, ...near]) {
    const control = findNamed(hit?.closest('a, button'), content)
    if (control && !isSticky(control)) return { control: describe(control, content), top: getTop(control) }
  }
  return null
}

function note(content: HTMLElement, mayGo: boolean) {
  const focused = findNamed(document.activeElement, content)
  const id = getShownEntryId()
  pages.delete(id)
  pages.set(id, {
    scrolled: getAreas(content).map(({ scrollTop }) => scrollTop),
    focused: focused ? describe(focused, content, mayGo) : null,
    seen: content.scrollTop ? findSeen(content) : null,
  })
  if (pages.size > capacity) pages.delete(pages.keys().next().value!)
}

// The page that is left still shows: the next one comes at priority 0.
router.transitionService.onSuccess(
  {},
  (transition) => {
    const content = getContent()
    if (!content || isSilent(transition)) return
    stop()
    note(content, isReload(transition))
    goal = isReturn(transition) || isReload(transition) ? (pages.get(getEntryId()) ?? null) : null
    if (isSameList(transition) && !keepsScreen(transition)) goal = pages.get(getShownEntryId())!
    // Keys choose one entry of a filter after the other, and each of them loads the page anew.
    const isFilter = document.activeElement?.matches('select, [aria-pressed]')
    if (!goal && transition.to() === transition.from() && isFilter)
      goal = { scrolled: [], focused: pages.get(getShownEntryId())!.focused, seen: null }
    isPartOpen = !transition.entering().length
    if (isPartOpen && !transition.exiting().length) goal = null
  },
  { priority: 9500 },
)

const inputs = ['wheel', 'pointerdown', 'keydown', 'touchstart']

/**
 * Whoever comes back finds the page where it was, and the keyboard where they left it. It waits for what loads, until
 * they do something themselves.
 */
export function restoreView(content: HTMLElement | null) {
  if (!content || !goal) return
  const { scrolled, focused, seen } = goal
  // Some screens find their place by themselves.
  const left = new Set(getAreas(content).flatMap((area, index) => (area.scrollTop && !isPartOpen ? index : [])))
  let isFocused = !focused
  let isOver = false
  let isFound = false
  goal = null

  /** Parts that weren't drawn yet get their real height as they come into view. Any other control stands elsewhere. */
  function settle(frames = 60) {
    if (isOver || !frames) return
    const control = findSame(seen!.control, findAlike(seen!.control, content!))
    if (control) Top.scrollFor(content!, content!.scrollTop + getTop(control) - seen!.top)
    requestAnimationFrame(() => settle(frames - 1))
  }

  function look() {
    // Placeholders take the place of all that is there: what they make room for may be gone again when it shows.
    if (content!.querySelector('.waiting-scope')) return
    const areas = getAreas(content!)
    for (const [index, scrollTop] of scrolled.entries()) {
      const area = areas[index]
      if (!scrollTop || !area || left.has(index)) continue
      Top.scrollFor(area, scrollTop)
      if (area.scrollTop >= scrollTop - 1) left.add(index)
    }
    const { activeElement } = document
    if (!isFocused && (activeElement === document.body || isBeginning(activeElement, content!))) {
      const control = find(focused!, content!)
      focusOn(control)
      isFocused = Boolean(control)
    }
    if (!isFound && isFocused && scrolled.every((scrollTop, index) => !scrollTop || left.has(index))) {
      isFound = true
      observer.disconnect()
      if (seen && !isPartOpen) settle()
    }
  }

  /** A page also gets longer without any new element, by those that come into view. */
  let frames = 0
  function lookOn() {
    if (isOver || isFound || !frames) return
    frames--
    look()
    requestAnimationFrame(lookOn)
  }
  function begin() {
    const isRunning = frames > 0
    frames = 30
    if (!isRunning) lookOn()
  }

  const observer = new MutationObserver(begin)
  stop = () => {
    isOver = true
    observer.disconnect()
    for (const name of inputs) removeEventListener(name, stop, true)
  }
  for (const name of inputs) addEventListener(name, stop, { capture: true, passive: true })
  observer.observe(content, { childList: true, subtree: true })
  begin()
}
