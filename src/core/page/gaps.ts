/**
 * What goes leaves its place until nobody aims there any more. People who work through a list aim at the next entry while
 * the one before is still on its way out: if the others moved up then, the press would hit a neighbour.
 *
 * So an entry that goes with the answer to a press leaves a gap of its size, also when its whole list is drawn anew: by
 * `data-record` or `data-post`, one finds the others again. Gaps close once the hand has been elsewhere for a second, when
 * somebody moves the page or uses keys, and after a press on one of them. Whoever presses there waits for the next entry at
 * that place: from then on each one comes to them by itself.
 */
import { Broadcast } from '@/core/dispatcher'
import { getShownEntryId } from '@/core/router/history'

/** Of posts, only those that somebody works through; of lists, none in a text that somebody is writing. */
const entries = ':is(li, tbody, tr, [data-queue] article:not(li article)):not([contenteditable] *)'
/** How long a list may take to load anew once something is done, in ms. */
const patience = 3000
/** Sooner than this after a press, it is the page itself that changes: a list is folded, a part closed. */
const direct = 100
/** After this, a hand that has gone elsewhere doesn't come back for the next entry. */
const absence = 1000
/** A hand that still lies where a question was answered takes longer. */
const pause = 2500
/** How far a hand that stays at one place may move, in px. */
const reach = 24

interface Entry {
  /** Or the gap that it has left. */
  element: HTMLElement
  list: Element
  /** By which it is found again when the list is drawn anew. */
  record: string | undefined
  height: number
}
/** What was there when somebody pressed, in the order of the page. */
let seen: Entry[] = []
/** And how wide the columns of each table were: the widest row may go. */
let columnWidths = new Map<Element | null, number[]>()

interface Place {
  x: number
  y: number
}
/** Where the hand was last. */
let hand: Place | null = null
/** Where somebody takes one entry after the other. */
let post: Place | null = null
export const isAtPost = () => post !== null

export const isGap = (element: Element) => element.hasAttribute('data-gap')
const findAll = (selector: string) => [...document.querySelectorAll<HTMLElement>(selector)]
/** Kept, as each move of the hand asks for them. */
let gaps: HTMLElement[] = []
/** Those that haven't gone with their list. */
const findGaps = () => gaps.filter(({ isConnected }) => isConnected)

const getList = (entry: Element) => (entry.matches('article') && entry.closest('main')) || entry.parentElement!
function getRecord({ tagName, dataset: { record, post } }: HTMLElement) {
  const id = record ?? post
  return id && `${tagName} ${id}`
}

function look() {
  seen = findAll(entries).map((element) => ({
    element,
    list: getList(element),
    record: getRecord(element),
    // Of a long list, only what is near is drawn, each entry at its own place: whichever goes moves no other.
    height: element.style.position === 'absolute' || element.matches('[aria-rowindex]') ? 0 : element.offsetHeight,
  }))
  const getWidths = ({ rows }: HTMLTableElement) =>
    [...(rows[0]?.cells ?? [])].map((cell) => cell.getBoundingClientRect().width)
  columnWidths = new Map([...document.querySelectorAll('table')].map((table) => [table, getWidths(table)]))
}

/** An empty element that takes the same room. */
function createGap({ element, list, height }: Entry) {
  const gap = element.cloneNode() as HTMLElement
  for (const { name } of [...gap.attributes]) if (!/^(class$|data-v-)/.test(name)) gap.removeAttribute(name)
  gap.dataset.gap = ''
  gap.style.visibility = 'hidden'
  const box = gap.matches('tbody') ? gap.appendChild(document.createElement('tr')) : gap
  Object.assign(box.style, { boxSizing: 'border-box', height: `${height}px` })
  const widths = box.matches('tr') && columnWidths.get(list.closest('table'))
  for (const width of widths || []) {
    const cell = box.appendChild(document.createElement('td'))
    Object.assign(cell.style, { boxSizing: 'border-box', minWidth: `${width}px`, padding: '0' })
  }
  return gap
}

/** Nobody aims at what stands below the window: after a long post has gone, they would only see an empty page. */
const isFollowed = (gap: HTMLElement) => gap.getBoundingClientRect().bottom < innerHeight

/** Leaves a gap beside the next entry that is still there, or else the one before. */
function leaveGaps(isOwnPress: boolean) {
  const isStill = ({ element, record }: Entry) => element.isConnected && getRecord(element) === record
  const still = new Set(seen.filter(isStill).map(({ element }) => element))
  // What was there already is another record: lists of other things may have the same ids.
  const drawnSince = findAll(entries).filter((element) => !still.has(element))
  const records = new Map(drawnSince.map((element) => [getRecord(element), element]))
  const find = (entry: Entry) => (isStill(entry) ? entry.element : entry.record ? records.get(entry.record) : undefined)
  const isGone = (entry: Entry) => !find(entry)
  seen = seen.filter(({ list, record, element }) => list.isConnected || record || isGap(element))
  const known = new Set(seen.map(find))
  const added: HTMLElement[] = []
  for (const list of new Set(seen.filter(isGone).map((entry) => entry.list))) {
    const all = seen.filter((entry) => entry.list === list)
    // A list that is drawn anew begins with its first entries.
    const drawn = list.isConnected ? all : all.slice(0, all.findLastIndex(find) + 1)
    const gone = drawn.filter(isGone)
    const count = (some: Entry[]) => some.filter(({ element }) => !isGap(element)).length
    const left = drawn.map(find).find((element) => element && !isGap(element))
    if (!left) continue // there is nothing to hit
    const hasOthers = drawnSince.some((element) => !known.has(element) && getList(element) === getList(left))
    // It shows so many of the latest: one comes for each that goes, and those below stay where they are.
    if (hasOthers && getList(left).matches('[data-latest]')) continue
    const isOther = hasOthers || !isOwnPress
    if (isOther && count(gone) * 2 > count(drawn)) continue // the list shows something else by now
    for (const entry of gone) {
      const index = drawn.indexOf(entry)
      const next = drawn.slice(index).map(find).find(Boolean)
      const previous = drawn.slice(0, index).map(find).findLast(Boolean)
      const neighbour = next ? next.previousElementSibling : previous?.nextElementSibling
      const isTaken = neighbour instanceof HTMLElement && neighbour.matches(entries) && !known.has(neighbour)
      if (post || !entry.height || isTaken) {
        seen = seen.filter((each) => each !== entry)
        continue
      }
      const gap = createGap(entry)
      added.push(gap)
      if (next) next.before(gap)
      else previous?.after(gap)
      Object.assign(entry, { element: gap, record: undefined })
      known.add(gap)
    }
  }
  // Measured only once all are there: without them, a browser would scroll a page that is near its top.
  const [followed, others] = [added.filter(isFollowed), added.filter((gap) => !isFollowed(gap))]
  gaps.push(...followed)
  for (const gap of others) gap.remove()
  seen = seen.filter(({ element }) => !others.includes(element))
}

let absent: ReturnType<typeof setTimeout> | undefined
function stopWaiting() {
  clearTimeout(absent)
  absent = undefined
}
function close() {
  stopWaiting()
  seen = seen.filter(({ element }) => !isGap(element))
  for (const gap of gaps) gap.remove()
  gaps = []
}
/** What goes from now on may have another reason. */
function forget() {
  seen = []
  close()
}

/** Closes the gaps of a list that the hand has left, unless it comes back. It does from a question that lies over them. */
function closeSoon(after: number) {
  const open = findGaps()
  const target = open.length && hand ? document.elementFromPoint(hand.x, hand.y) : null
  const dialog = target?.closest('[role=dialog], [data-backdrop]')
  const isBelow = dialog && !open.some((gap) => dialog.contains(gap))
  if (!open.length || isBelow || open.some((gap) => getList(gap).contains(target))) stopWaiting()
  else absent ??= setTimeout(close, after)
}

export function keepGaps() {
  let pressedAt = -Infinity
  let begunAt = -Infinity
  let underWay = 0
  let page = ''
  let end: ReturnType<typeof setTimeout> | undefined
  const observer = new MutationObserver(() => {
    if (getShownEntryId() !== page) return forget() // another filter or screen shows others
    if (performance.now() - pressedAt < direct && begunAt < pressedAt) return void look()
    leaveGaps(begunAt >= pressedAt) // what was pressed since may be a filter
    closeSoon(pause)
    observer.takeRecords() // of the gaps
  })
  function stop() {
    observer.disconnect()
    seen = []
  }
  Broadcast.addListener('press:begun', ({ ended }) => {
    begunAt = performance.now()
    underWay++
    clearTimeout(end)
    page = getShownEntryId()
    look()
    observer.observe(document.body, { childList: true, subtree: true })
    void ended.finally(() => {
      if (!--underWay) end = setTimeout(stop, patience)
    })
  })

  function noteHand({ clientX: x, clientY: y }: PointerEvent) {
    hand = { x, y }
    if (post && Math.hypot(x - post.x, y - post.y) > reach) post = null
    stopWaiting() // it may be on its way back
    closeSoon(absence)
  }
  for (const type of ['pointermove', 'pointerdown'] as const)
    addEventListener(type, noteHand, { passive: true, capture: true })
  /** A lifted finger lies nowhere: the page never hears that it goes elsewhere. */
  function noteLifted({ pointerType }: PointerEvent) {
    if (pointerType === 'mouse') return
    hand = null
    stopWaiting()
    closeSoon(pause)
  }
  addEventListener('pointerup', noteLifted, { passive: true, capture: true })
  addEventListener(
    'click',
    ({ detail, target, clientX: x, clientY: y }) => {
      pressedAt = performance.now()
      const isHit = ({ left, right, top, bottom }: DOMRect) => x >= left && x <= right && y >= top && y <= bottom
      // The answer to a question may lie over one: that is no press on it.
      const isThere = (gap: Element) => getList(gap).contains(target as Node) && isHit(gap.getBoundingClientRect())
      if (!detail || !findGaps().some(isThere)) return
      post = { x, y }
      setTimeout(close) // this press has to end where it began
    },
    true,
  )
  // Somebody moves the page, and may aim at the next entry before the answer is there. A finger that only trembles isn't
  // cancelled.
  addEventListener('wheel', close, { passive: true, capture: true })
  addEventListener('pointercancel', () => ((hand = null), close()), { passive: true, capture: true })
  // Or writes.
  addEventListener('keydown', forget, { passive: true, capture: true })
}
