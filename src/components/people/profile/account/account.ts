import { tell, warning } from '@/core/alert/questions'
import { Config } from '@/core/config/config'
import { go } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { confirmSignOut } from '@/core/user/signOut'
import { Session } from '@/core/user/session'
import { askAccountDeletion } from '@/core/user/ownAccount'
import { User } from '@/core/user/user'
import { act } from '@/services/actions'

export async function signOut() {
  if (await confirmSignOut()) tell('ERROR_DISCONNECTED')
}

/** For employees, this asks an administrator. Other accounts are deleted at once, and the person is signed out. */
export async function deleteAccount() {
  const isStaff = User.isInternal()
  const question = { title: t('MISC_DELETE'), text: t('MISC_DELETE_QUESTION'), button: warning('MISC_DELETE') }
  const isAsked = await act(User.getUserObject()!, 'deletion', { question, send: () => askAccountDeletion() })
  if (!isAsked) return
  if (isStaff) return tell('MISC_DELETE_SENT')
  await Session.softLogout()
  // eslint-disable-next-line quorvel/taken-at-press -- nobody may stay where they were
  go(Config.loginStateName)
  tell('MISC_DELETE_CONFIRMED')
}
