import { Rejection, type Transition, type UIRouter } from '@uirouter/core'
import { watch } from 'vue'
import { isReload } from './history'
import { whenReleased } from './press'

interface Move {
  /** The move that the person asked for; it may have been redirected since. */
  first: Transition
  /** Resolves with whether the move succeeded. */
  isOver: Promise<boolean>
}

let underWay: Move | null = null

export const isSilent = (transition: Transition) => Boolean(transition.options().custom?.silent)

/**
 * When somebody chooses another screen before the first one is there, only the last choice counts. Without this, the
 * library lets the older move finish while the new one still waits for its guards, and shows neither.
 */
export function endOlderMoves({ transitionService, urlService, stateService, globals }: UIRouter) {
  const ends = new WeakMap<Transition, (hasArrived: boolean) => void>()

  transitionService.onCreate({}, (transition) => {
    const first = transition.originalTransition()
    if (first === transition) {
      underWay = { first, isOver: new Promise((resolve) => ends.set(first, resolve)) }
      // Else the library passes over the same choice made again, in favour of the older move, which ends here.
      Object.assign(globals, { transition: null })
    }
    const end = (hasArrived: boolean) => {
      if (underWay?.first === first) underWay = null
      ends.get(first)?.(hasArrived)
    }
    transition.promise.then(
      () => end(true),
      (failure: Rejection) => failure.redirected || end(false),
    )
  })

  const endIfOlder = (transition: Transition) => {
    if (transition.originalTransition() !== underWay?.first) return Rejection.superseded().toPromise()
  }
  // Checked after the guards, and again after the screen's code and data are loaded: each can take long.
  transitionService.onBefore({}, endIfOlder, { priority: -9000 })
  transitionService.onFinish({}, whenReleased, { priority: -8000 })
  transitionService.onFinish({}, endIfOlder, { priority: -9000 })

  // Whoever goes back and at once forward again is on the same page as before: no move is under way.
  urlService.onChange(() => {
    const { current, params } = globals
    if (urlService.url() === stateService.href(current, params)) underWay = null
  })
}

/** Waits for the move under way and returns whether the person is still on the same page. */
export async function staysOnPage() {
  while (underWay) {
    const { first, isOver } = underWay
    if ((await isOver) && !isSilent(first) && !isReload(first)) return false
  }
  return true
}

/** Whether any move is under way, also a reload of the same page. */
export const isUnderWay = () => underWay !== null

/** Whether a move to another page is under way. */
export const isMoving = () => underWay !== null && !isReload(underWay.first)

/** Whether the same page is being loaded again, and not there yet. */
export const isReloading = () => underWay !== null && isReload(underWay.first) && underWay.first.success === undefined

/** Where a move to this state leads that is under way: what somebody presses until it is there adds to that. */
export const getAwaited = (state: string) => (underWay?.first.to().name === state ? underWay.first.params() : {})

/**
 * For what closes with its page. What was opened while the next page was still on its way belongs to that one, and stays.
 * Returns what to call on each new page.
 */
export function closeWithPage(isOpen: () => boolean, close: () => void) {
  let isOpenedOnTheWay = false
  watch(isOpen, (isNow) => (isOpenedOnTheWay = isNow && isUnderWay()), { immediate: true, flush: 'sync' })
  return () => {
    if (!isOpenedOnTheWay) close()
    isOpenedOnTheWay = false
  }
}
