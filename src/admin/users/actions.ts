import type { List, RowAction } from '@/components/ui/list/list'
import { Alert } from '@/core/alert/alert'
import { ask, choice, isConfirmed, tell, warning } from '@/core/alert/questions'
import { go } from '@/core/router/router'
import { t, tHtml } from '@/core/translations/translate'
import { Accounts } from '@/services/people/accounts/accounts'
import { User } from '@/core/user/user'
import { chooseSquareImage } from '@/presentation/images/chooseFiles'
import { act } from '@/services/actions'
import type { AccountForm } from '@/services/people/accounts/accountForm'
import { LastConnections } from './lastConnections'

/** An account of the list. */
export type Account = AccountForm & { id: number }

const nameOf = ({ first_name, last_name }: Account) => [first_name, last_name].filter(Boolean).join(' ')
const agree = (user: Account, title: string, text: string, button: ReturnType<typeof choice>) =>
  isConfirmed({ title: t(title), subject: nameOf(user), text, button })

async function changePassword(user: Account) {
  const password = await ask(
    Alert.showPrompt({
      title: t('Modification du mot de passe'),
      text: t("Nouveau mot de passe de l'utilisateur :"),
      placeholder: t('mot de passe'),
      button: choice('Modifier'),
      isSecret: true,
    }),
  )
  if (!password) return
  const send = () => Accounts.updateUserPassword(user, password)
  await act(user, 'password', { send, done: 'Le mot de passe a bien été modifié.' })
}

async function eraseQVPoints(user: Account) {
  const text = t("Voulez-vous remettre à zéro les points de l'utilisateur ?")
  if (!(await agree(user, 'RàZ les points QV', text, warning('Remettre à zéro')))) return
  await act(user, 'points', { send: () => Accounts.eraseUser(user), done: "L'utilisateur a bien été remis à zéro." })
}

async function disableUser(user: Account, list: List<Account>) {
  const isSure = await agree(
    user,
    'Désactiver cet utilisateur',
    t('Voulez-vous désactiver cet utilisateur ?'),
    warning('Désactiver'),
  )
  if (!isSure || !(await act(user, 'account', { send: () => Accounts.deleteUser(user) }))) return
  const isAnonymous = await isConfirmed({
    title: t('Rendre anonyme cet utilisateur'),
    subject: nameOf(user),
    text: t('Voulez-vous rendre anonyme cet utilisateur ?'),
    button: warning('Rendre anonyme'),
    cancelButtonLabel: t('Ne pas anonymiser'),
  })
  const isDone = !isAnonymous || (await act(user, 'account', { send: () => Accounts.anonymizeUser(user) }))
  await list.load()
  if (isDone) tell("L'utilisateur a bien été désactivé.")
}

async function enableUser(user: Account, list: List<Account>) {
  if (!(await agree(user, 'Activer cet utilisateur', t('Voulez-vous activer cet utilisateur ?'), choice('Activer'))))
    return
  const isDone = await act(user, 'account', { send: () => Accounts.enableUser(user) })
  await list.load()
  if (isDone) tell("L'utilisateur a bien été activé.")
}

async function switchUser(user: Account) {
  const warningText =
    'Vous vous appretez a utiliser le mode assistance, ceci enverra un email à la personne concernée ({{ email }})'
  if (!(await agree(user, 'Mode Assistance', tHtml(warningText, { email: user.email }), choice('Activer')))) return
  if (!(await act(user, 'assistance', { send: () => Accounts.postSendAssistanceMail(user) }))) return
  User.switchUser({ username: user.username! })
  await go('auth.posts.feed')
}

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
  const all: (RowAction<Account> | false)[] = [
    isSuperAdmin && { icon: 'key', label: 'Modifier son mot de passe', run: changePassword },
    User.hasRole('HAS_QV') && {
      icon: 'sparkles',
      label: 'Supprimer ses points QV',
      isDanger: true,
      run: eraseQVPoints,
    },
    isEnabled
      ? { icon: 'bin', label: "Désactiver l'utilisateur", isDanger: true, run: () => disableUser(user, list) }
      : { icon: 'flash', label: "Activer l'utilisateur", run: () => enableUser(user, list) },
    isSuperAdmin && { icon: 'view', label: 'Mode Assistance', isWideOnly: true, run: switchUser },
    isSuperAdmin && {
      icon: 'desktop-monitor',
      label: 'LAST_USER_CONNECTIONS',
      isWideOnly: true,
      run: () => LastConnections.open(user),
    },
  ]
  return all.filter((action) => action !== false)
}
