import type { Transition } from '@uirouter/core'
import { isLeft } from '@/core/alert/unsavedChanges'
import { Http } from '@/core/http'
import { Connection } from '@/core/sending/connection'
import { runAll } from '@/core/later'
import { isReload, isReturn } from '@/core/router/history'
import { router } from '@/core/router/router'
import { LastingStore } from '@/core/storage'
import { t } from '@/core/translations/translate'
import { onPersonChange } from '@/core/user/person'
import { User } from '@/core/user/user'

/**
 * Unsent input on the page. It stays when the application reloads the screen, but not when the person moves to another.
 */
interface Unsent {
  isThere: () => boolean
  /**
   * Key of the question asked before a move. Without one, the input is kept after a move, and only the browser asks.
   */
  question?: string
  /** Everything is being sent. It arrives after a move, but not if the page is reloaded. */
  isOnItsWay?: () => boolean
  /**
   * Called before the page is closed or reloaded, to store the input as a draft. Returns false where some of it stays out.
   */
  keep?: () => unknown
  /**
   * Called when the person has left the screen all the same: after the question, or because none was needed, as when their
   * session has ended.
   */
  forget?: (isAgreed: boolean) => void
}

const holders = new Set<Unsent>()
const findAll = () => [...holders].filter(({ isThere, question }) => question && isThere())
const hasUnsent = () => [...holders].some(({ isThere }) => isThere())
/** Whether it would go with the page: it has no draft, or may be on its way, as a film that still uploads. */
const isAtRisk = ({ isThere, keep }: Unsent) =>
  isThere() && (!keep || keep() === false || LastingStore.isFull || User.isSwitched() || Http.pendingCount > 0)

/** The moves that the person has agreed to; redirects belong to the same move. */
const agreed = new WeakSet<Transition>()
let answer: Promise<boolean> | null = null
/** The person has agreed to reload the page, so the browser need not ask again. */
let isGoing = false

const askAbout = ({ question }: Unsent) => (answer ??= isLeft({ text: t(question!) }).finally(() => (answer = null)))

/**
 * Registers unsent input: the person is asked before they leave it, with one question for all. Returns a function that
 * removes it.
 */
export function askBeforeLeaving(unsent: Unsent) {
  holders.add(unsent)
  return () => holders.delete(unsent)
}

/**
 * Returns whether the page may be reloaded. Asks first about what would be lost, and leaves it to the browser to ask about
 * what has no question.
 */
export async function agreesToLeave() {
  const lost = findAll().find(isAtRisk)
  const isAgreed = !lost || (await askAbout(lost))
  isGoing = isAgreed && ![...holders].some((each) => !each.question && isAtRisk(each))
  return isAgreed
}

/** Loads the page again without a question: the input is stored, and whoever looks at the page may not refuse. */
export function startAgain() {
  isGoing = true
  location.reload()
}

/** Reloading the same screen keeps the input. */
const leavesPage = (transition: Transition) => transition.exiting().length > 0 && !isReload(transition)

type MayReturn = (ask: () => Promise<boolean>) => Promise<boolean>
let mayReturn: MayReturn = (ask) => ask()
/** Sets what asks after a press on the browser's back or forward button. */
export const askReturnsWith = (check: MayReturn) => (mayReturn = check)

// Runs after the router has turned a press on the browser's buttons into a move, and before anything is loaded.
router.transitionService.onBefore(
  {},
  async (transition) => {
    const move = transition.originalTransition()
    const unsent = findAll().find(({ isOnItsWay }) => !isOnItsWay?.())
    // After signing out, there is nothing left to lose.
    if (!unsent || !leavesPage(transition) || agreed.has(move) || !User.isLoggedIn()) return
    const ask = () => askAbout(unsent)
    if (await (isReturn(transition) ? mayReturn(ask) : ask())) return void agreed.add(move)
    return false
  },
  { priority: 50 },
)
const leave = (isAgreed: boolean, left = [...holders]) => runAll(left.map((each) => () => each.forget?.(isAgreed)))
/** What was there when a move began. What somebody opens on the way belongs to the next page. */
const before = new WeakMap<Transition, Unsent[]>()
router.transitionService.onCreate({}, (transition) => {
  if (transition.originalTransition() === transition) before.set(transition, [...holders])
})
router.transitionService.onSuccess({}, (transition) => {
  const move = transition.originalTransition()
  const left = before.get(move)?.filter((each) => holders.has(each))
  if (leavesPage(transition)) leave(agreed.has(move), left)
})
// The page goes with the person, before it could lead anywhere.
onPersonChange(() => User.isLoggedIn() || leave(false))

addEventListener('beforeunload', (event) => {
  for (const { keep } of holders) keep?.()
  if (isGoing || (!hasUnsent() && !Connection.waiting)) return
  event.preventDefault()
  event.returnValue = true // for browsers that want something here
})
