/*
 * Checks and sends a new password from the record that the login page shares, `LoginPage.user`.
 * The request runs inside `LoginPage.calls`, and both outcomes end in a message. A success goes
 * back to the 'connection' view, while a refusal is kept in `LoginPage.refusal` for the form to
 * show.
 */
import { showFirstFault } from '@/components/ui/controls/firstFault'
import type { ErrorBody } from '@/core/http'
import { getFailureWords } from '@/core/refusals'
import { Registration } from '@/services/people/registration'
import { findRefusal } from './refusal'
import { LoginPage } from '@/components/entrance/login/page'
import { findMissing, findMissingOfEmail } from '@/components/entrance/missing'
import { findMissingOfPassword } from './missing'

export function findMissingOfChange() {
  const { email, password, password_new, password_check } = LoginPage.user
  return {
    email: findMissingOfEmail(email),
    password: findMissing(password),
    ...findMissingOfPassword(password_new, password_check),
  }
}

export const changePassword = () =>
  LoginPage.calls.run(async () => {
    // Held from before the request: if the page has another user by the time the answer comes,
    // view and refusal stay untouched.
    const { user } = LoginPage
    try {
      await Registration.changePassword(user)
      if (LoginPage.isCurrent(user)) LoginPage.setCurrentView('connection')
      LoginPage.tell('LOGIN_CHANGE_PASSWORD_SUCCESS')
    } catch (failure) {
      const { mayBeDone } = failure as ErrorBody
      // With `mayBeDone`, the view changes as after a success, although the failure is still told.
      if (LoginPage.isCurrent(user) && mayBeDone) LoginPage.setCurrentView('connection')
      else if (LoginPage.isCurrent(user)) {
        LoginPage.refusal = findRefusal(failure as ErrorBody)
        showFirstFault()
      }
      LoginPage.tell(getFailureWords(failure as ErrorBody))
    }
  })
