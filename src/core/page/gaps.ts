/**
 * What goes leaves its place until nobody aims there any more. People who work through a list aim at the next entry while
 * the one before is still on its way out: if the others moved up then, the press would hit a neighbour.
 *
 * So an entry that goes with the answer to a press leaves a gap of its size. Gaps close once the hand has been elsewhere for
 * a second, when somebody moves the page or uses keys, and after a press on one of them. Whoever presses there waits for the
 * next entry at that place: from then on each one comes to them by itself.
 */
import { underWay } from '@/core/begun'

const entries = 'li, tr, article, [role=listitem], [role=row]'
/** How long a list may take to load anew once something is done, in ms. */
const patience = 3000
/** Sooner than this after a press, it is the page itself that changes: a list is folded, a part closed. */
const direct = 100
/** After this, a hand that has gone elsewhere doesn't come back for the next entry. */
const absence = 1000
/** How far a hand that stays at one place may move, in px. */
const reach = 24

interface Place {
  x: number
  y: number
}
/** Where the hand was last. */
let hand: (Place & { target: Element }) | null = null
/** Where somebody waits for one entry after the other. */
let post: (Place & { list: Element }) | null = null
let pressedAt = -Infinity
let absent: ReturnType<typeof setTimeout> | undefined

export const isGap = (element: Element) => element.hasAttribute('data-gap')
/** Whether somebody takes one entry after the other at the same place. */
export const isAtPost = () => post !== null

const findGaps = () => [...document.querySelectorAll<HTMLElement>('[data-gap]')]
const isEntry = (node: Node): node is HTMLElement =>
  node instanceof HTMLElement && node.parentNode === null && node.matches(entries) && !isGap(node)

/** Whether the page changes as what somebody has pressed is carried out. */
function isAnswer() {
  const now = performance.now()
  if (now - pressedAt < direct && underWay.begunAt < pressedAt) return false
  return underWay.count > 0 || now - underWay.endedAt < patience
}

/** An empty element that takes the same room. */
function createGap(entry: HTMLElement, height: number) {
  const gap = entry.cloneNode(entry.matches('tr')) as HTMLElement
  for (const cell of gap.children) cell.replaceChildren()
  for (const { name } of [...gap.attributes]) if (!/^(class$|data-v-)/.test(name)) gap.removeAttribute(name)
  Object.assign(gap.style, { boxSizing: 'border-box', height: `${height}px`, visibility: 'hidden' })
  gap.dataset.gap = ''
  return gap
}

/** Nobody sees the entry once more: it shows how much room it took. */
function leaveGap(list: Node, entry: HTMLElement, next: Node | null) {
  list.insertBefore(entry, next)
  const { height } = entry.getBoundingClientRect()
  const isInFlow = height > 0 && !/absolute|fixed/.test(getComputedStyle(entry).position)
  const gap = isInFlow ? createGap(entry, height) : null
  if (gap) entry.replaceWith(gap)
  else entry.remove()
  return gap
}

/** From the last change to the first, so that what came after each entry is known. */
function leaveGaps(list: Element, changes: MutationRecord[]) {
  const added = new Set(changes.flatMap(({ addedNodes }) => [...addedNodes]))
  const gone = changes.flatMap(({ removedNodes }) => [...removedNodes].filter(isEntry))
  const left = [...list.children].filter((each) => each.matches(entries) && !added.has(each) && !isGap(each))
  // Without others, there is nothing to hit; if most are others by now, the list shows something else.
  if (!gone.length || left.length < gone.length || post?.list === list) return
  const places = new Map<Node, Node>()
  const find = (node: Node | null) => node && (places.get(node) ?? (node.parentNode === list ? node : null))
  for (const { removedNodes, nextSibling, previousSibling } of changes.toReversed())
    for (const entry of [...removedNodes].filter(isEntry).reverse()) {
      const next = find(nextSibling) ?? find(previousSibling)?.nextSibling ?? null
      const gap = next && added.has(next) ? null : leaveGap(list, entry, next) // something else has taken its place
      if (gap) places.set(entry, gap)
    }
}

function close() {
  clearTimeout(absent)
  for (const gap of findGaps()) gap.remove()
}

/** Closes the gaps of a list that the hand has left, unless it comes back. */
function closeSoon() {
  clearTimeout(absent)
  const gaps = findGaps()
  const isThere = gaps.some(({ parentElement }) => parentElement!.contains(hand?.target ?? null))
  if (gaps.length && !isThere) absent = setTimeout(close, absence)
}

function follow(changes: MutationRecord[]) {
  if (!isAnswer()) return
  const lists = new Set(changes.map(({ target }) => target as Element))
  for (const list of lists)
    if (list.isConnected)
      leaveGaps(
        list,
        changes.filter(({ target }) => target === list),
      )
  closeSoon()
}

/** Looks at the page only as long as a press may still change something. */
function createObserver() {
  const observer = new MutationObserver((changes) => {
    follow(changes)
    observer.takeRecords() // of the gaps
  })
  let check: ReturnType<typeof setTimeout> | undefined
  function stopOnceOver() {
    const isOver = !underWay.count && performance.now() - Math.max(pressedAt, underWay.endedAt) > patience
    check = isOver ? undefined : setTimeout(stopOnceOver, patience)
    if (isOver) observer.disconnect()
  }
  return () => {
    if (check) return
    observer.observe(document.body, { childList: true, subtree: true })
    check = setTimeout(stopOnceOver, patience)
  }
}

export function keepGaps() {
  const observe = createObserver()
  function notePress() {
    pressedAt = performance.now()
    observe()
  }
  function noteHand({ target, clientX: x, clientY: y }: PointerEvent) {
    hand = { target: target as Element, x, y }
    if (post && Math.hypot(x - post.x, y - post.y) > reach) post = null
    closeSoon()
  }
  function noteClick({ detail, clientX: x, clientY: y }: MouseEvent) {
    notePress()
    const isHit = ({ left, right, top, bottom }: DOMRect) => x >= left && x <= right && y >= top && y <= bottom
    const gap = detail ? findGaps().find((each) => isHit(each.getBoundingClientRect())) : null
    if (!gap) return
    post = { list: gap.parentElement!, x, y }
    setTimeout(close) // this press has to end where it began
  }
  for (const type of ['pointermove', 'pointerdown'] as const)
    addEventListener(type, noteHand, { passive: true, capture: true })
  addEventListener('click', noteClick, true)
  addEventListener(
    'keydown',
    ({ key }) => {
      if (key === 'Enter' || key === ' ') notePress()
      close()
    },
    true,
  )
  for (const type of ['wheel', 'touchmove']) addEventListener(type, close, { passive: true, capture: true })
}
