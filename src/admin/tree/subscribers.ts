import { isFirstChosen, warning } from '@/core/alert/questions'
import { nameSome } from '@/core/translations/nameSome'
import { t, tHtml } from '@/core/translations/translate'
import type { Workspace } from '@/services/workspaces/records'
import { WorkspaceAdministration } from '@/services/workspaces/administration'

type SubscribedWorkspace = Partial<Pick<Workspace, 'id' | 'name' | 'is_secret' | 'subscription_less' | 'owner'>>

/** Its managers, and who could be taken off. */
async function findSubscribers({ id, owner }: SubscribedWorkspace) {
  const lists = [WorkspaceAdministration.getFollowerEmails(id!), WorkspaceAdministration.getWriterEmails(id!)]
  const [admins, ...others] = await Promise.all([WorkspaceAdministration.getAdmins(id!), ...lists])
  const managers = new Set([...admins.users, owner?.email])
  const [followers, writers] = others.map(({ users }) => users)
  return { managers, followers, writers, admins: admins.users }
}

/**
 * Whoever reads a data feed goes on reading it once it is secret. Says who that is, and asks whether they leave; the
 * promise rejects when somebody closes the question.
 */
export async function areSubscribersLeaving(before: SubscribedWorkspace, after: SubscribedWorkspace) {
  if (before.is_secret || !after.is_secret || after.subscription_less) return false
  const [{ managers, followers, writers }, { users }] = await Promise.all([
    findSubscribers(before),
    WorkspaceAdministration.getFollowers(before.id!),
  ])
  if ([...followers, ...writers].every((email) => managers.has(email))) return false
  const people = nameSome(users.map(({ first_name, last_name }) => `${first_name} ${last_name}`))
  return isFirstChosen({
    title: t('UI_SUBSCRIBERS_STAY'),
    text: tHtml('UI_SUBSCRIBERS_STAY_TEXT', { name: after.name, people }),
    button: warning('UI_REMOVE_THEM'),
    cancelButtonLabel: t('UI_KEEP_THEM'),
  })
}

/** Only its managers stay, with the rights that they have. */
export async function removeSubscribers(workspace: SubscribedWorkspace) {
  const { managers, followers, writers, admins } = await findSubscribers(workspace)
  const keep = (emails: string[]) => emails.filter((email) => managers.has(email))
  await WorkspaceAdministration.putWorkspaceRules({
    id: workspace.id!,
    followers: keep(followers),
    writers: keep(writers),
    admins,
  })
}
