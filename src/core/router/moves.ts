import { Rejection, type Transition, type UIRouter } from '@uirouter/core'
import { isReload } from './history'

interface Move {
  /** What somebody asked for; it may lead on to other places. */
  first: Transition
  /** Settles with whether it has led anywhere. */
  isOver: Promise<boolean>
}

let underWay: Move | null = null

export const isSilent = (transition: Transition) => Boolean(transition.options().custom?.silent)

/**
 * Somebody who goes on before a screen is there wants the new one only. The library lets an older move arrive all the
 * same while the new one still waits for its guards, and shows neither.
 */
export function endOlderMoves({ transitionService, urlService, stateService, globals }: UIRouter) {
  const ends = new WeakMap<Transition, (hasArrived: boolean) => void>()

  transitionService.onCreate({}, (transition) => {
    const first = transition.originalTransition()
    if (first === transition) underWay = { first, isOver: new Promise((resolve) => ends.set(first, resolve)) }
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
  // After the guards, and after the screen's code and data: each can take long.
  transitionService.onBefore({}, endIfOlder, { priority: -9000 })
  transitionService.onFinish({}, endIfOlder, { priority: -9000 })

  // Back and at once forward again: the address is that of the page again, so no move is under way.
  urlService.onChange(() => {
    const { current, params } = globals
    if (urlService.url() === stateService.href(current, params)) underWay = null
  })
}

/** For changes of the page that one is on: whether it is still there once the move under way is over. */
export async function staysOnPage() {
  while (underWay) {
    const { first, isOver } = underWay
    if ((await isOver) && !isSilent(first) && !isReload(first)) return false
  }
  return true
}

/** Whether the page is about to be made anew. */
export const isUnderWay = () => underWay !== null

/** Whether somebody is on their way to another page. */
export const isMoving = () => underWay !== null && !isReload(underWay.first)
