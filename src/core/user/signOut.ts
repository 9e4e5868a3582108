import { Alert } from '@/core/alert/alert'
import { Config } from '@/core/config/config'
import { go } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { User } from './user'

/** Asks first. Whoever cancels, or whose server doesn't answer, stays where they are. Returns whether they have gone. */
export async function confirmSignOut() {
  const button = { label: t('TOP_LOGOUT'), classes: ['red', 'bold'] }
  try {
    await Alert.showConfirm({ title: t('TOP_LOGOUT'), text: t('MISC_DISCONNECT'), button })
    await User.logout()
    go(Config.loginStateName)
    return true
  } catch {
    return false // cancelled, or still signed in, which the request layer has told
  }
}
