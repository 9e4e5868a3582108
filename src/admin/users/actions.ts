/*
 * Builds the menu of actions for a row of the account list and carries them out. getActions picks
 * the entries by the roles of the signed-in user and by whether the account is enabled. The
 * functions behind them ask for a confirmation or an input where one is needed, and send their
 * request through act under a key such as 'password' or 'account'. Disabling and enabling write
 * the outcome straight into the account that was passed in; removing a row or reading the accounts
 * again goes through the list.
 */
import type { List, RowAction } from '@/components/ui/list/list'
import { Alert } from '@/core/alert/alert'
import { ask, choice, isConfirmed, tell, warning } from '@/core/alert/questions'
import type { ErrorBody } from '@/core/http'
import { whileUnread } from '@/core/page/glance'
import { getFailureText } from '@/core/refusals'
import { whileHere } from '@/core/router/currentPage'
import { go } from '@/core/router/router'
import { t, tHtml } from '@/core/translations/translate'
import { Accounts } from '@/services/people/accounts/accounts'
import { watchPerson } from '@/core/user/person'
import { User } from '@/core/user/user'
import { chooseSquareImage } from '@/presentation/images/chooseSquareImage'
import { act } from '@/services/actions'
import type { AccountForm } from '@/services/people/accounts/accountForm'
import { LastConnections } from './lastConnections'
import { describePasswordRules } from './passwordRules'

/** An account of the list. */
export type Account = AccountForm & { id: number }

/**
 * A part that is empty or null drops out together with its blank: null and 'Roy' give 'Roy', and
 * no name at all gives an empty text.
 */
const nameOf = ({ first_name, last_name }: Account) => [first_name, last_name].filter(Boolean).join(' ')
/**
 * Here title is a translation key, but text must arrive translated, since some callers join two
 * texts or fill in an address first.
 */
const toQuestion = (user: Account, title: string, text: string, button: ReturnType<typeof choice>) => ({
  title: t(title),
  subject: nameOf(user),
  text,
  button,
})

async function changePassword(user: Account) {
  const password = await ask(
    Alert.showPrompt({
      title: t('UI_CHANGE_PASSWORD'),
      subject: nameOf(user),
      text: `${t('UI_USER_NEW_PASSWORD')} ${describePasswordRules()}`,
      placeholder: t('UI_PASSWORD'),
      button: choice('UI_EDIT_LINE'),
      isSecret: true,
    }),
  )
  // Without a password, be it empty or not given, nothing is sent.
  if (!password) return
  const send = () => Accounts.updateUserPassword(user, password)
  await act(user, 'password', { send, done: 'UI_PASSWORD_CHANGED' })
}

async function eraseQVPoints(user: Account) {
  await act(user, 'points', {
    question: toQuestion(user, 'UI_RESET_THEIR_POINTS', t('UI_RESET_USER_POINTS_ZERO'), warning('UI_RESET')),
    send: () => Accounts.eraseUser(user),
    done: 'UI_USER_POINTS_RESET',
  })
}

/**
 * Two steps with a question each: the account is disabled first, and only once that has worked is
 * its anonymisation offered. Declining the second leaves the account disabled and still ends with
 * the message that it is.
 */
async function disableUser(user: Account, list: List<Account>) {
  const question = toQuestion(user, 'UI_DISABLE_THIS_USER', t('UI_DISABLE_USER'), warning('UI_DISABLE'))
  // Changes the row in place, so that getActions finds enabled false and offers enabling from then
  // on.
  const settle = () => Object.assign(user, { enabled: false, disable_reason: 'by_admin' })
  if (!(await act(user, 'account', { question, send: () => Accounts.deleteUser(user), settle }))) return
  const isSame = watchPerson()
  let reason = ''
  const isAnonymous = () =>
    isConfirmed({
      isKept: whileUnread(),
      title: t('UI_MAKE_USER_ANONYMOUS'),
      subject: nameOf(user),
      text: `${reason} ${t('UI_DO_YOU_WANT_TO_MAKE')}`.trim(),
      button: warning('UI_ANONYMISE'),
      cancelButtonLabel: t('UI_NOT_ANONYMISE'),
    })
  // The list doesn't offer it for accounts that are off: after a failure, it is asked again.
  const failed = (failure: ErrorBody) => {
    // Kept for the next round, where it stands in front of the question. In the first round it is
    // empty, and trim takes the blank away.
    reason = getFailureText(failure)
    return ''
  }
  const send = () => Accounts.anonymizeUser(user)
  // Ends when the person declines or when the request has worked; both lead to the message below.
  // A failure runs the body, which stops silently if somebody else is signed in by then, and
  // otherwise the question comes again with its reason.
  while ((await isAnonymous()) && !(await act(user, 'account', { send, settle: () => list.drop(user), failed })))
    if (!isSame()) return
  tell('UI_USER_DISABLED')
}

async function enableUser(user: Account, list: List<Account>) {
  await act(user, 'account', {
    question: toQuestion(
      user,
      'UI_ENABLE_THIS_USER',
      `${t('UI_ENABLE_USER')} ${t('UI_ACCESS_TO_OLDER')}`,
      choice('UI_ENABLE'),
    ),
    send: () => Accounts.enableUser(user),
    settle: () => (user.enabled = true),
    done: 'UI_USER_ENABLED',
    // A refusal can mean that the row is out of date, so the accounts are read again.
    refused: () => list.load(),
  })
}

async function switchUser(user: Account) {
  const text = tHtml('UI_ABOUT_USE_ASSISTANCE_MODE_PERSON', { email: user.email })
  const question = toQuestion(user, 'UI_ASSISTANCE_MODE', text, choice('UI_ENABLE'))
  // Wrapped before the question is put, so that it is tied to the page where the action was
  // started and not to the one open when the answer comes.
  const start = whileHere(() => {
    User.switchUser({ username: user.username! })
    go('auth.posts.feed')
  })
  // The switch waits in settle: the session changes only after the assistance mail has been
  // requested successfully.
  await act(user, 'assistance', { question, send: () => Accounts.postSendAssistanceMail(user), settle: start })
}

/**
 * Stands apart from getActions. The answer isn't written into the account, so the list is loaded
 * again to show the new picture.
 */
export async function uploadAvatar(user: Account, list: List<Account>) {
  const avatar = await chooseSquareImage(500)
  if (!avatar) return
  if (await act(user, 'avatar', { send: () => Accounts.uploadOtherUserAvatar(avatar, user.id) })) await list.load()
}

/** Only super-administrators change the accounts of super-administrators. */
export const isAdministrable = ({ roles }: Account) =>
  User.hasRole('ROLE_SUPER_ADMIN') || !roles?.includes('ROLE_SUPER_ADMIN')

/** What administrators may do to an account, besides editing it. */
export function getActions(user: Account, list: List<Account>): RowAction<Account>[] {
  if (!isAdministrable(user)) return []
  const isSuperAdmin = User.hasRole('ROLE_SUPER_ADMIN')
  const isEnabled = Boolean(user.enabled) // servers leave false out
  // Entries that don't apply stay in the array as false until the filter below. An administrator
  // with neither ROLE_SUPER_ADMIN nor HAS_QV gets four times false for an enabled account, and so
  // a menu with disabling alone.
  const all: (RowAction<Account> | false)[] = [
    isSuperAdmin && { icon: 'key', label: 'UI_CHANGE_THEIR_PASSWORD', run: changePassword },
    User.hasRole('HAS_QV') && {
      icon: 'sparkles',
      label: 'UI_DELETE_THEIR_POINTS',
      isDanger: true,
      run: eraseQVPoints,
    },
    isEnabled
      ? { icon: 'bin', label: 'UI_DISABLE_THE_USER', isDanger: true, run: () => disableUser(user, list) }
      : { icon: 'flash', label: 'UI_ENABLE_THE_USER', run: () => enableUser(user, list) },
    isSuperAdmin && { icon: 'view', label: 'UI_ASSISTANCE_MODE', isWideOnly: true, run: switchUser },
    isSuperAdmin && {
      icon: 'desktop-monitor',
      label: 'LAST_USER_CONNECTIONS',
      isWideOnly: true,
      // Called on the object, since open needs its this; handed over bare as run, it would lose
      // it.
      run: () => LastConnections.open(user),
    },
  ]
  // Comparing with false also narrows the type, so that the result fits RowAction[].
  return all.filter((action) => action !== false)
}
