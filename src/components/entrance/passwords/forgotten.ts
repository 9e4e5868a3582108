import { Alert } from '@/core/alert/alert'
import { Config, isDomainAllowed } from '@/core/config/config'
import { QVDevice } from '@/core/device/device'
import type { ErrorBody } from '@/core/http'
import { getSentWords } from '@/core/refusals'
import { t, tHtml } from '@/core/translations/translate'
import { Registration } from '@/services/people/registration'
import { Session } from '@/core/user/session'
import { LoginPage } from '@/components/entrance/login/page'
import { isEmail } from '@/core/addresses'

export const canUserResetPassword = () => isEmail(LoginPage.user.email)

export const resetPassword = () => LoginPage.calls.run(askForLink)

async function askForLink() {
  const { user } = LoginPage
  const { email } = user
  QVDevice.closeKeyboard()
  if (!canUserResetPassword()) return Alert.showToast({ text: t('LOGIN_MISSING_CREDENTIALS'), duration: 3500 })
  Session.deleteAllCookies()
  if (!isDomainAllowed(email)) {
    const { recovery_url } = Config
    Alert.showToast({ text: tHtml('INVALID_EMAIL_RESET_PASSWORD', { recovery_url }), duration: 3500 })
    if (recovery_url) window.open(recovery_url, '_blank', 'noopener')
    return
  }
  try {
    const answer = await Registration.reInitPassword({ username: email })
    Alert.showToast({ text: t(answer?.message || 'RESET_SEND'), duration: 7000 })
  } catch (failure) {
    const reason = getSentWords(failure as ErrorBody) ?? 'LOGIN_CREATE_ACCOUNT_FAIL'
    return Alert.showToast({ text: t(reason), duration: 3500 })
  }
  if (await LoginPage.waitForReader(user)) LoginPage.setCurrentView('connection')
}
