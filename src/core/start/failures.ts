import { Alert } from '@/core/alert/alert'
import { Config } from '@/core/config/config'
import { Http, type ErrorBody } from '@/core/http'
import { go } from '@/core/router/router'
import { hasText, t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { Application } from './application'

/** The server's own word for a failure when it gave one that a person understands, else the fallback's. */
export function getFailureText({ data }: ErrorBody, fallback = 'ERROR_UNEXPECTED_CAUGHT') {
  const key = data && typeof data === 'object' ? data.error : null
  return t(key && hasText(key) ? key : fallback)
}

async function leaveLostSession() {
  await User.softLogout()
  go(Config.loginStateName)
  Alert.showToast({ text: t('ERROR_DISCONNECTED') })
}

/** A lost session leads to the sign-in page, once; other failures show a message unless the caller has its own. */
export function handleFailures() {
  Http.handleFailures((failure, { tellsFailure }) => {
    if (!Application.isRouterListening) return
    if (failure.status === 401) {
      if (User.isLoggedIn()) leaveLostSession()
    } else if (!tellsFailure) Alert.showToast({ text: getFailureText(failure) })
  })
}
