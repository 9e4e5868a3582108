import { User } from '@/core/user/user'
import { act } from '@/services/actions'
import type { Workspace } from './records'
import { Workspaces } from './workspaces'

/** Switches notifications of new posts on or off. Only readers of the workspace can follow it. */
export async function toggleFollowing(workspace: Workspace) {
  const user = User.getUserObject()!
  const isFollowed = Boolean(workspace.user_is_subscribed)
  if (!workspace.id || !User.isAllowToRead(workspace.id)) return false
  return act(workspace, 'follow', {
    send: () =>
      isFollowed
        ? Workspaces.deleteWorkspaceUserSubscription(workspace, user)
        : Workspaces.postWorkspaceUserSubscription(workspace, user),
    settle() {
      workspace.user_is_subscribed = !isFollowed
    },
    done: isFollowed ? 'WORKSPACE_USER_SUBSCRIPTION_DELETED' : 'WORKSPACE_USER_SUBSCRIPTION_ADDED',
  })
}

const findRules = ({ id }: Workspace) =>
  (User.getUserObject()?.workspaces_rules ?? []).filter(({ workspace_id }) => workspace_id === id)

/** Whether the reader has removed its posts from their general feed. */
export const isSilenced = (workspace: Workspace) => findRules(workspace).some((rule) => rule.is_half_readable)

export async function toggleSilence(workspace: Workspace) {
  if (!workspace.id || !User.isAllowToRead(workspace.id)) return false
  const wasSilenced = isSilenced(workspace)
  return act(workspace, 'silence', {
    send: () => Workspaces.toggleSilentMode(workspace, User.getUserObject()!, !wasSilenced),
    settle() {
      for (const rule of findRules(workspace)) rule.is_half_readable = !wasSilenced
    },
    done: wasSilenced ? 'SILENT_MODE_OFF_CALLBACK' : 'SILENT_MODE_ON_CALLBACK',
  })
}
