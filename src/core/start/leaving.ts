import type { Transition } from '@uirouter/core'
import { isConfirmed, warning } from '@/core/alert/questions'
import { isReload, returnToEntry } from '@/core/router/history'
import { router } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'

/** What somebody has begun on the page and not sent. It outlasts a reload by the application, not a move to another page. */
export interface Unsent {
  isThere: () => boolean
  /** Key of the question that is asked first. Without it, it is kept wherever they go, and only the browser asks. */
  question?: string
  /** All of it is being sent: it arrives wherever they go, unless the page is loaded anew. */
  isOnItsWay?: () => boolean
  /** Called before the page goes. */
  keep?: () => void
  /** The person has left in spite of it. */
  forget?: () => void
}

const holders = new Set<Unsent>()
const findAll = () => [...holders].filter(({ isThere, question }) => question && isThere())
const isBegun = () => [...holders].some(({ isThere }) => isThere())

/** Moves that the person has agreed to, with what they are redirected to. */
const agreed = new WeakSet<Transition>()
let answer: Promise<boolean> | null = null
/** The page goes, and nobody needs to be asked again. */
let isGoing = false

const askAbout = ({ question }: Unsent) =>
  (answer ??= isConfirmed({ text: t(question!), button: warning('LEAVE') }).finally(() => (answer = null)))

/** Whoever holds something unsent is asked for before the page goes, all of them with one question. Returns its undo. */
export function askBeforeLeaving(unsent: Unsent) {
  holders.add(unsent)
  return () => holders.delete(unsent)
}

/** Whether the page may be loaded anew. Whoever has begun something on it is asked. */
export async function agreesToLeave() {
  const [unsent] = findAll()
  isGoing = !unsent || (await askAbout(unsent))
  return isGoing
}

/** The same page made anew keeps what was begun on it. */
const leavesPage = (transition: Transition) => transition.exiting().length > 0 && !isReload(transition)

// After a move by the browser's own buttons has been turned into one of ours, and before anything is fetched.
router.transitionService.onBefore(
  {},
  async (transition) => {
    const move = transition.originalTransition()
    const unsent = findAll().find(({ isOnItsWay }) => !isOnItsWay?.())
    // Whoever has signed out leaves nothing on the screen.
    if (!unsent || !leavesPage(transition) || agreed.has(move) || !User.isLoggedIn()) return
    if (await askAbout(unsent)) return void agreed.add(move)
    await returnToEntry()
    return false
  },
  { priority: 50 },
)
router.transitionService.onSuccess({}, (transition) => {
  if (leavesPage(transition)) for (const { forget } of holders) forget?.()
})

addEventListener('beforeunload', (event) => {
  for (const { keep } of holders) keep?.()
  if (isGoing || !isBegun()) return
  event.preventDefault()
  event.returnValue = 'Are you sure you want to exit?' // for browsers that want a text
})
