/*
 * Signs in with the shared form and opens the application. signIn checks the fields and a running
 * pause, sends the credentials, and on success clears the counters, holds back whoever has a
 * password that isn't valid, and hands over to enterApplication. A refusal signs out again and
 * goes to explainRefusal, which chooses the message and counts wrong credentials. The count and
 * the end of the pause are kept in LoginPage and in LastingStore, so a reload doesn't clear them.
 */
import { showFirstFault } from '@/components/ui/controls/firstFault'
import { Alert } from '@/core/alert/alert'
import { Config } from '@/core/config/config'
import { QVDevice } from '@/core/device/device'
import { Phone } from '@/core/device/phone'
import { quietly } from '@/core/http'
import type { ErrorBody } from '@/core/http'
import { getSentWords } from '@/core/refusals'
import { RoleStore } from '@/core/roles'
import { go, type Params } from '@/core/router/router'
import { Application } from '@/core/start/application'
import { Init } from '@/core/start/init'
import { takeAddress } from '@/core/page/returnAddress'
import { LastingStore, LocalStore } from '@/core/storage'
import { t } from '@/core/translations/translate'
import { Password } from '@/core/user/password'
import type { LoginFormRecord } from '@/core/user/records'
import { SignIn } from '@/core/user/signIn'
import { Session } from '@/core/user/session'
import { findMissingOfLogin } from './login'
import { attempts, LoginPage } from './page'

const minute = 60000
const lockoutDuration = 30 * minute

/** What every accepted sign-in leads to. The address that it began with stays out of the history. */
export async function enterApplication(params: Params = {}, { byMagicLink = false } = {}) {
  Application.hasMagicSession = byMagicLink
  Session.saveLoginHistory(true).catch(() => {}) // people get in without it
  await Init.boot()
  const { state, params: place } = takeAddress()
  // A question about the password belongs to the home page.
  if (params.askChangePassword) await go(Config.getHomeStateName(), params, { replace: true })
  else await go(state, place, { replace: true })
}

/** For callers that run within `LoginPage.calls`. */
export async function signIn() {
  // The form as sent; explainRefusal compares it with the page's current one.
  const { user } = LoginPage
  const { email, password } = user
  QVDevice.closeKeyboard()
  QVDevice.setAccessoryBarVisible(false)
  if (Object.values(findMissingOfLogin()).some(Boolean)) return LoginPage.tell('LOGIN_MISSING_CREDENTIALS')
  if (isLockedOut()) return
  LocalStore.keepForTabOnly(!LoginPage.userKeepSessionOpened)
  try {
    await SignIn.login(email, password)
  } catch (failure) {
    await stayOutside(() => Session.softLogout())
    return explainRefusal(failure as ErrorBody, user)
  }

  // Comes before the password check, since the credentials were accepted even if a new password is
  // needed.
  forgetAttempts()
  Alert.dropToast(attempts)
  if (!Password.isValid(password, false)) {
    // Signs out on the server too: after a reload they would otherwise be in without a new password.
    await stayOutside(() => quietly(Session.logout()).catch(() => Session.softLogout()))
    return LoginPage.setCurrentView('reset-password')
  }
  Phone.flushCookies()
  await enterApplication()
}

/** Signs out, but keeps the platform's switches, which the sign-in page needs. */
async function stayOutside(signOut: () => Promise<void>) {
  const switches = RoleStore.getNames()
  await signOut()
  // The change of view that may follow resets the form, and resetAll reads these switches to
  // decide whether terms must be accepted.
  RoleStore.replace(switches)
}

function isLockedOut() {
  const { timeLeftBeforeLogin } = LoginPage
  const timeLeft = timeLeftBeforeLogin - Date.now()
  if (timeLeft > 0) {
    // Rounded up: 61000 ms are told as 2 minutes, and the last second still as 1.
    const minutes = Math.ceil(timeLeft / minute)
    LoginPage.tell(['MAXIMUM_CONNEXION_ATTEMPT_REACH', { minutes }])
  } else if (timeLeftBeforeLogin) {
    // Without a new count, the next refusal after the pause would at once begin another: 5 would
    // become 6, with none left.
    LoginPage.setConnectionAttempts(0)
    LoginPage.setTimeLeftBeforeLogin(0)
  }
  return timeLeft > 0
}

function forgetAttempts() {
  LoginPage.setConnectionAttempts(0)
  LoginPage.setTimeLeftBeforeLogin(0)
  // The setters above have just stored zeros, so the entries can only be removed after them.
  LastingStore.remove('connectionAttempts')
  LastingStore.remove('timeLeftBeforeLogin')
}

function explainRefusal(failure: ErrorBody, sent: LoginFormRecord) {
  const { status, data } = failure
  // An answer without an object as its body leaves both undefined, and the checks below fall
  // through to the status.
  const { message, error } = data && typeof data === 'object' ? data : {}

  if (status === 403 && message === 'NEED_TO_CHANGE_PASSWORD') {
    LoginPage.setCurrentView('change-password')
    return LoginPage.tell(message)
  }
  // The refusals up to here return before countRefusal, so they use up no attempt.
  if ([403, 409, 500].includes(status) && error) return LoginPage.tell(error)
  if (status === 401 && message === 'Account is disabled.') return LoginPage.tell('LOGIN_ACCOUNT_DISABLED')

  // On the sign-in view this changes nothing and the typed form stays. After a registration it
  // opens that view with a new form, so the check below fails and no refusal is put at the emptied
  // field.
  LoginPage.returnToConnection(sent)
  if (status === 401) {
    if (LoginPage.isCurrent(sent)) {
      LoginPage.refusal = t('BAD_CREDENTIALS')
      showFirstFault()
    }
    LoginPage.tell(['LOGIN_BAD_CREDENTIALS_WITH_ATTEMPTS', { attempts: countRefusal() }], 5000)
  } else LoginPage.tell(getSentWords(failure) ?? 'ERROR_UNEXPECTED_CAUGHT', 3000)
}

/** How many attempts are left before the pause. */
function countRefusal() {
  LoginPage.setConnectionAttempts(LoginPage.connectionAttempts + 1)
  // With a maximum of 5, the fourth refusal leaves 1. The fifth leaves 0 and sets the pause to end
  // 30 minutes from now.
  const attempts = Math.max(0, LoginPage.maximumConnectionAttempts - LoginPage.connectionAttempts)
  if (!attempts) LoginPage.setTimeLeftBeforeLogin(Date.now() + lockoutDuration)
  return attempts
}
