import { Alert, isCancelled } from '@/core/alert/alert'
import { tellFailure } from '@/core/alert/questions'
import { Config } from '@/core/config/config'
import { quietly, type ErrorBody } from '@/core/http'
import { getFailureWords } from '@/core/refusals'
import { go } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { Session } from '@/core/user/session'

/** Asks first, then signs out. Returns false when the person cancels or the server doesn't answer. */
export async function confirmSignOut() {
  const button = { label: t('TOP_LOGOUT'), classes: ['bold'] }
  try {
    await Alert.showConfirm({ title: t('TOP_LOGOUT'), text: t('MISC_DISCONNECT'), button })
    await quietly(Session.logout())
    go(Config.loginStateName)
    return true
  } catch (error) {
    const failure = error as ErrorBody
    // The notice of a cut line doesn't tell those who go away that they are still signed in.
    if (!isCancelled(failure)) tellFailure(failure, getFailureWords(failure), 5000)
    return false
  }
}
