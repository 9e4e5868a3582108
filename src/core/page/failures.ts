import { Alert } from '@/core/alert/alert'
import { tell } from '@/core/alert/questions'
import { retryWith } from '@/core/sending/busy'
import { Config } from '@/core/config/config'
import { Broadcast } from '@/core/dispatcher'
import { Http, isClaimed, type ErrorBody } from '@/core/http'
import { later } from '@/core/later'
import { Connection, watchConnection } from '@/core/sending/connection'
import { Modal } from '@/core/modal/modal'
import { aboutLine, getSubject } from '@/core/sending/outcomes'
import { loadPart } from '@/core/parts'
import { go } from '@/core/router/router'
import { getFailureWords } from '@/core/refusals'
import { t } from '@/core/translations/translate'
import { Session } from '@/core/user/session'
import { User } from '@/core/user/user'
import { Application } from '@/core/start/application'
import { rememberAddress } from './returnAddress'

const loadRetry = () => import('@/core/sending/retry')

async function leaveLostSession() {
  rememberAddress()
  await Session.softLogout()
  Alert.dropToasts()
  tell('ERROR_DISCONNECTED', 3000)
  go(Config.loginStateName)
}

async function explain(failure: ErrorBody) {
  const isLineCut = !failure.status && (await Connection.check())
  // The page shows that the line is cut, unless a dialog covers that.
  if (isClaimed(failure) || (isLineCut && !Modal.hasModalOpened())) return
  tell(getFailureWords(failure), 3000, getSubject(failure))
}

/**
 * The notice of the cut line says so, but a dialog covers it. Like the notice, this goes once the line is back. Of what has
 * left already, `delivery` tells more.
 */
function tellAwaited({ text }: { text: string }) {
  if (Modal.hasModalOpened() && !Alert.isTold(t(text))) tell(text, 5000, aboutLine)
}

/** A lost session leads to the sign-in page. Other failures show a message, unless their caller handles them. */
export function handleFailures() {
  watchConnection()
  retryWith((question, refusal) =>
    loadPart(loadRetry).then(
      ({ retry }) => retry(question, refusal),
      () => refusal,
    ),
  )
  Broadcast.addListener('connection:awaited', tellAwaited)
  Broadcast.addListener('connection:back', () => Alert.dropToast(aboutLine))
  Http.handleFailures((failure) => {
    if (!Application.isRouterListening) return
    if (failure.status === 401) {
      if (User.isLoggedIn()) leaveLostSession()
    } else later(() => explain(failure)) // the caller can still mark it as handled
  })
}
