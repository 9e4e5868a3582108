import { watch } from 'vue'
import { later, wait } from '@/core/later'
import { hasOpen, stepBack } from '@/core/modal/closeTop'
import { askFramesWith, getEntries, getShownEntryId, standOn } from '@/core/router/history'
import { isUnderWay } from '@/core/router/moves'
import { Route, router } from '@/core/router/router'
import { askReturnsWith } from './leaving'

/*
 * The browser's back button closes what lies on top before it leaves the page, and asks about unsaved work: the browser has
 * gone back by then, so we return to the entry first, and the address is always that of the page. Nothing else moves
 * through the history without leaving the page: two pieces that do so end elsewhere than either meant.
 *
 * Below the page that somebody has come to the client by, nothing is ours: Back would leave the client at once. That page
 * has a second entry above its own, and stands on it while something is open. Otherwise it stands on its own, so that
 * Back leaves the client with one press, and whoever passes from one to the other by themselves is sent on. So does a page
 * in which a frame has moved on: Back would only lead within that one.
 */

/** The page that has its second entry already. What is opened from it lies above both, so Forward still leads there. */
let doubled = ''
/** Another page is being loaded, or this one anew: a step would stop that. */
let isUnloading = false
/** The depth to which somebody has agreed to go. */
let agreedDepth: number | null = null

/** The client itself goes from entry to entry, without leaving the page. */
let travelling: Promise<unknown> | null = null
/** Where it goes: a slow browser may get there when nobody waits any more. */
let goal: number | null = null
let arrive = () => {}

async function travelTo(depth: number) {
  while (travelling) await travelling
  const by = depth - (getEntries().reached?.depth ?? depth)
  if (!by) return
  const travel = Promise.race([new Promise<void>((resolve) => (arrive = resolve)), wait(1000)])
  travelling = travel
  goal = depth
  history.go(by)
  await travel
  if (travelling === travel) travelling = null // there was nothing to go to
}

/** Returns whether this was a step of the client's own. */
function noteStep() {
  const isLate = !travelling && getEntries().reached?.depth === goal
  const isOwn = isLate || travelling !== null
  travelling = null // at once: somebody's next press may come before any timer
  goal = null
  later(isLate ? settle : arrive) // once all have heard of this one
  return isOwn
}

const isFirst = () => getEntries().shown?.before === null
const isUpper = () => Boolean(getEntries().shown?.isUpper)

interface Navigation {
  entries: () => { url: string | null }[]
  currentEntry: { index: number }
}
/** After the page has been loaded anew, only the browser knows what lies above. */
function isDoubled() {
  const { navigation } = window as { navigation?: Navigation }
  const next = navigation?.entries()[navigation.currentEntry.index + 1]
  return doubled === getEntries().shown!.id || next?.url === location.href
}

function addUpper() {
  const { shown } = getEntries()
  doubled = shown!.id
  history.pushState(history.state, '')
  length = history.length
  standOn({ ...shown!, depth: shown!.depth + 1, isUpper: true })
}

/** The page on which a frame has moved on: all of them share one history. */
let strayed = ''
let { length } = history
const noteStray = () => void (strayed = getShownEntryId())
function hasStrayed() {
  if (history.length > length) noteStray()
  length = history.length
  return strayed !== '' && strayed === getShownEntryId()
}

/** Frames of other sites tell nothing but that they have loaded, and a long history grows no more. */
function followFrames() {
  const loaded = new WeakSet<EventTarget>(document.querySelectorAll('iframe'))
  const follow = ({ target }: Event) => {
    if (!(target instanceof HTMLIFrameElement)) return
    if (loaded.has(target)) noteStray()
    loaded.add(target)
  }
  document.addEventListener('load', follow, true)
  askFramesWith(hasStrayed)
}

const stepTo = (depth: number) => travelTo(depth).then(settleSoon)

function settle() {
  if (isUnloading || travelling || goal !== null || isUnderWay() || hasOpen() === isUpper()) return
  const isStrayed = hasStrayed()
  if (!isFirst() && !isStrayed && !isUpper()) return
  const { depth } = getEntries().shown!
  if (isUpper()) void stepTo(depth - 1)
  else if (!isStrayed && isDoubled()) void stepTo(depth + 1)
  else addUpper()
}

/** One dialog often follows another. */
const settleSoon = () => void (hasOpen() ? settle() : later(settle, 500))

const isAgreed = () => agreedDepth !== null && getEntries().reached?.depth === agreedDepth

async function closeAt(depth: number) {
  await travelTo(depth)
  stepBack()
  settleSoon()
}

function onPopState(event: PopStateEvent) {
  const isOwn = noteStep()
  const { shown, reached } = getEntries()
  if (!shown || !reached) return
  const isBack = reached.depth < shown.depth
  const isSamePage = reached.id === shown.id
  if (!isOwn && reached.depth === shown.depth) return
  const isClosing = !(isOwn && isSamePage) && isBack && !isAgreed() && hasOpen()
  if (!isClosing && !isSamePage) return
  event.stopImmediatePropagation() // the page stays: the router needn't know
  if (isClosing) return void closeAt(shown.depth)
  router.urlRouter.update() // the page may have got another address since
  standOn(reached)
  if (isOwn) return
  history.go(isBack ? -1 : 1)
  later(settle, 500) // there may be nothing to go on to
}

/**
 * Whether a press on the browser's back or forward button may leave the page. Whoever agrees is led there by a move of its
 * own, as the address has come back for the question.
 */
async function mayReturn(ask: () => Promise<boolean>) {
  const { shown, reached } = getEntries()
  if (isAgreed()) return true
  if (!shown || !reached || reached.depth === shown.depth) return ask()
  await travelTo(shown.depth)
  if (await ask())
    later(() => {
      agreedDepth = reached.depth
      history.go(reached.depth - shown.depth)
    })
  return false
}

/** The router hears of back and forward after us, or not at all. */
function listenBeforeRouter() {
  const { _listener: listener } = router.locationService as unknown as { _listener: () => void }
  removeEventListener('popstate', listener)
  addEventListener('popstate', onPopState)
  addEventListener('popstate', listener)
}

export function listenToBack() {
  listenBeforeRouter()
  followFrames()
  askReturnsWith(mayReturn)
  router.transitionService.onBefore({}, () => travelling?.then(() => {}), { priority: 500 })
  // Between the library's notes of the new state and its new address.
  router.transitionService.onSuccess(
    {},
    (transition) => {
      const { source, location } = transition.options()
      const { current, params } = router.globals
      const isNewEntry =
        source !== 'url' && location === true && router.stateService.href(current, params) !== router.urlService.url()
      if (isNewEntry && isFirst() && !isUpper()) addUpper()
    },
    { priority: 9999.5 },
  )
  router.transitionService.onSuccess({}, () => {
    length = history.length
    agreedDepth = null
    goal = null
  })
  addEventListener('beforeunload', () => (isUnloading = true))
  watch(
    [hasOpen, () => Route.awaited],
    () => {
      isUnloading = false // somebody goes on here
      settleSoon()
    },
    { immediate: true },
  )
}
