import { isReload, keepsScreen } from './history'
import { isSilent, isUnderWay, staysOnPage } from './moves'
import { router } from './router'

let visits = 0
let screens = 0
router.transitionService.onSuccess({}, (transition) => {
  if (isSilent(transition)) return
  if (!keepsScreen(transition)) screens++
  if (!isReload(transition)) visits++
})

/** Returns a function that says whether the person is still on the same page. */
export function watchPage() {
  const visit = visits
  return () => visits === visit
}

/** Returns a function that says whether the page still shows the same screen, neither left nor loaded again. */
export function watchScreen() {
  const screen = screens
  return () => screens === screen
}

/**
 * For what follows a request: it runs only if the person is still where they were when this was called. A late answer
 * never touches the page that they have gone on to.
 */
export function whileHere<Sent extends unknown[]>(run: (...sent: Sent) => unknown) {
  const isStillThere = watchPage()
  return (...sent: Sent): void => {
    const runHere = () => void (isStillThere() && run(...sent))
    if (isUnderWay()) void staysOnPage().then((stays) => stays && runHere())
    else runHere()
  }
}
