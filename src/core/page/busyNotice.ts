import { Alert } from '@/core/alert/alert'
import { hasFirstScreen } from '@/core/firstScreen'
import { whenPainted } from '@/core/later'
import { getBusyText } from '@/core/refusals'
import { Route } from '@/core/router/router'
import { t, Translate } from '@/core/translations/translate'

/** Nobody notices a shorter one. */
const shortestPause = 4000

/** What shows that something is still coming: its place says so, a line moves, or a button that was pressed turns. */
function findSigns() {
  const signs = [...document.querySelectorAll('[role=status], .content .loader, [aria-busy="true"]')]
  const loading = t('UI_LOADING')
  return signs.filter((sign) => !sign.matches('[role=status]') || sign.textContent.includes(loading))
}
/** Stands by itself beside what people have come for, and says by itself that it couldn't load. */
const besides = 'aside.column, .campaigns > aside, .widget'

function isInSight(sign: Element) {
  const { top, bottom, height } = sign.getBoundingClientRect()
  return height > 0 && bottom > 0 && top < innerHeight
}

/** Whether the person waits, and not only a part of the page that they can do without. */
const isAwaited = () =>
  !hasFirstScreen() || Route.awaited > 0 || findSigns().some((sign) => !sign.closest(besides) && isInSight(sign))

/** Says why nothing comes for a while, to whoever waits for it. */
export async function tellBusy(pause: number) {
  await Promise.all([Translate.ready, whenPainted()])
  const text = t(getBusyText('UI_SERVER_BUSY'))
  // Before the first screen there is nothing else to see: each notice takes the place of the one that is just ending.
  const isFirst = !hasFirstScreen()
  if (pause < shortestPause || !isAwaited() || (!isFirst && Alert.isTold(text))) return
  Alert.showToast({ text, duration: isFirst ? pause : undefined, about: ['busy'] })
}
