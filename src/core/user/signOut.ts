import { Alert } from '@/core/alert/alert'
import { Config } from '@/core/config/config'
import { go } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { Session } from '@/core/user/session'

/** Asks first, then signs out. Returns false when the person cancels or the server doesn't answer. */
export async function confirmSignOut() {
  const button = { label: t('TOP_LOGOUT'), classes: ['bold'] }
  try {
    await Alert.showConfirm({ title: t('TOP_LOGOUT'), text: t('MISC_DISCONNECT'), button })
    await Session.logout()
    go(Config.loginStateName)
    return true
  } catch {
    return false // cancelled, or the request failed, which the request layer shows
  }
}
