import { watch } from 'vue'
import { later, wait } from '@/core/later'
import { hasOpen, stepBack } from '@/core/modal/closeTop'
import { getEntries, standOn } from '@/core/router/history'
import { isUnderWay } from '@/core/router/moves'
import { Route, router } from '@/core/router/router'

/*
 * The browser's back button closes what lies on top before it leaves the page: the browser has gone back by then, so we
 * return to the entry.
 *
 * Below the page that somebody has come to the client by, nothing is ours: Back would leave the client at once. That page
 * has a second entry above its own, and stands on it while something is open. Otherwise it stands on its own, so that
 * Back leaves the client with one press, and whoever passes from one to the other by themselves is sent on.
 */

/** The page that has its second entry already. What is opened from it lies above both, so Forward still leads there. */
let doubled = ''
/** The client itself goes from entry to entry, without leaving the page. */
let isStepping: Promise<unknown> | null = null
let endStep = () => {}
/** Another page is being loaded, or this one anew: a step would stop that. */
let isUnloading = false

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
  standOn({ ...shown!, depth: shown!.depth + 1, isUpper: true })
}

async function step(by: number) {
  isStepping = Promise.race([new Promise<void>((resolve) => (endStep = resolve)), wait(1000)])
  history.go(by)
  await isStepping
  isStepping = null
  settleSoon()
}

function settle() {
  if (isUnloading || isStepping || isUnderWay() || !isFirst() || hasOpen() === isUpper()) return
  if (isUpper()) void step(-1)
  else if (isDoubled()) void step(1)
  else addUpper()
}

/** One dialog often follows another. */
const settleSoon = () => void (hasOpen() ? settle() : later(settle, 500))

function onPopState(event: PopStateEvent) {
  const { shown, reached } = getEntries()
  if (!shown || !reached) return
  const isOwn = isStepping
  const isBack = reached.depth < shown.depth
  const isSamePage = reached.id === shown.id
  endStep()
  if (!isOwn && reached.depth === shown.depth) return
  const isClosing = !(isOwn && isSamePage) && isBack && stepBack()
  if (!isClosing && !isSamePage) return
  event.stopImmediatePropagation() // the page stays: the router needn't know
  if (isClosing) return void step(shown.depth - reached.depth)
  router.urlRouter.update() // the page may have got another address since
  standOn(reached)
  if (isOwn) return
  history.go(isBack ? -1 : 1)
  later(settle, 500) // there may be nothing to go on to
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
  router.transitionService.onBefore({}, () => isStepping?.then(() => {}), { priority: 500 })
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
