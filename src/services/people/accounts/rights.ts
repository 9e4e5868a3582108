import { WorkspaceAdministration } from '@/services/workspaces/administration'
import { toRights } from './accountForm'

/** What somebody may do in each data feed by now. */
export async function loadRights(userId: number) {
  const [managed, rules] = await Promise.all([
    WorkspaceAdministration.getWorkspaceAdminRulesByUser(userId),
    WorkspaceAdministration.getWorkspaceRulesByUser(userId),
  ])
  return toRights(managed, rules)
}
