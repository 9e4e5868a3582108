import { Alert } from '@/core/alert/alert'
import { tell } from '@/core/alert/questions'
import { Config } from '@/core/config/config'
import { Broadcast } from '@/core/dispatcher'
import { hasFirstScreen } from '@/core/firstScreen'
import { Http, isClaimed, type ErrorBody } from '@/core/http'
import { later } from '@/core/later'
import { Connection, watchConnection } from '@/core/connection'
import { Modal } from '@/core/modal/modal'
import { go } from '@/core/router/router'
import { getBusyText, getFailureWords } from '@/core/refusals'
import { t, Translate } from '@/core/translations/translate'
import { Session } from '@/core/user/session'
import { User } from '@/core/user/user'
import { Application } from './application'
import { rememberPlace } from './returnPlace'

async function leaveLostSession() {
  rememberPlace()
  await Session.softLogout()
  tell('ERROR_DISCONNECTED', 3000)
  go(Config.loginStateName)
}

async function explain(failure: ErrorBody) {
  const isLineCut = !failure.status && (await Connection.check())
  // The page shows that the line is cut, unless a dialog covers that.
  if (isClaimed(failure) || (isLineCut && !Modal.hasModalOpened())) return
  const words = getFailureWords(failure)
  if (!Alert.isTold(t(words))) tell(words, 3000)
}

/** The notice of the cut line says so, but a dialog covers it. */
function tellAwaited() {
  const key = 'UI_SENT_WHEN_BACK'
  if (Modal.hasModalOpened() && !Alert.isTold(t(key))) tell(key)
}

/** Nobody notices a shorter one. */
const shortestPause = 4000

/** Says why nothing comes for a while. */
async function tellBusy(pause: number) {
  await Translate.ready
  const text = t(getBusyText('UI_SERVER_BUSY'))
  if (pause < shortestPause || Alert.isTold(text)) return
  Alert.showToast({ text, duration: hasFirstScreen() ? undefined : pause, about: ['busy'] })
}

/** A lost session leads to the sign-in page. Other failures show a message, unless their caller handles them. */
export function handleFailures() {
  watchConnection()
  Broadcast.addListener('server:busy', tellBusy)
  Broadcast.addListener('connection:awaited', tellAwaited)
  Http.handleFailures((failure) => {
    if (!Application.isRouterListening) return
    if (failure.status === 401) {
      if (User.isLoggedIn()) leaveLostSession()
    } else later(() => explain(failure)) // the caller can still mark it as handled
  })
}
