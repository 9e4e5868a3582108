/*
 * Asks for a reset link for the email on the login page. An email that `isDomainAllowed` turns
 * down ends with a message and no request, and opens `recovery_url` where there is one. Otherwise
 * the answer is told, and the page returns to 'connection'.
 */
import { Config } from '@/core/config/config'
import { isDomainAllowed } from '@/core/user/ownPassword'
import { QVDevice } from '@/core/device/device'
import type { ErrorBody } from '@/core/http'
import { getSentWords } from '@/core/refusals'
import { Registration } from '@/services/people/registration'
import { Session } from '@/core/user/session'
import { LoginPage } from '@/components/entrance/login/page'
import { findMissingOfEmail } from '@/components/entrance/missing'

export const findMissingOfReset = () => ({ email: findMissingOfEmail(LoginPage.user.email) })

export const resetPassword = () => LoginPage.calls.run(askForLink)

async function askForLink() {
  const { user } = LoginPage
  const { email } = user
  QVDevice.closeKeyboard()
  Session.deleteAllCookies()
  if (!isDomainAllowed(email)) {
    const { recovery_url } = Config
    LoginPage.tell(['INVALID_EMAIL_RESET_PASSWORD', { recovery_url }])
    if (recovery_url) window.open(recovery_url, '_blank', 'noopener')
    return
  }
  try {
    const answer = await Registration.reInitPassword({ username: email })
    LoginPage.tell(answer?.message || 'RESET_SEND', 7000)
  } catch (failure) {
    // Returning here skips the change of view below, so that the form stays for another try.
    return LoginPage.tell(getSentWords(failure as ErrorBody) ?? 'LOGIN_CREATE_ACCOUNT_FAIL')
  }
  // `user` dates from before the request, and the view changes only if this wait ends truthy for
  // it.
  if (await LoginPage.waitForReader(user)) LoginPage.setCurrentView('connection')
}
