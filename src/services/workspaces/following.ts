/*
 * Switches two settings that a reader has for a workspace: its notifications and its silence. Both
 * functions return false before they reach `choose` if the workspace has no id or the user may not
 * read it. Otherwise they hand over the present value, its opposite, and functions that show, send
 * and confirm it. The first setting is kept on the workspace, the second in the user's rules.
 */
import { User } from '@/core/user/user'
import { choose } from '@/services/choices'
import type { Workspace } from './records'
import { Workspaces } from './workspaces'

/** Switches notifications of new posts on or off. Only readers of the workspace can follow it. */
export async function toggleFollowing(workspace: Workspace) {
  if (!workspace.id || !User.isAllowToRead(workspace.id)) return false
  const user = User.getUserObject()!
  return choose(workspace, 'follow', {
    from: Boolean(workspace.user_is_subscribed),
    to: !workspace.user_is_subscribed,
    show: (isFollowed) => (workspace.user_is_subscribed = isFollowed),
    send: (isFollowed) => Workspaces.setFollowed(workspace, user, isFollowed),
    done: (isFollowed) => (isFollowed ? 'WORKSPACE_USER_SUBSCRIPTION_ADDED' : 'WORKSPACE_USER_SUBSCRIPTION_DELETED'),
  })
}

/**
 * Without a user or rules the list is empty, and the workspace counts as not silenced.
 */
const findRules = ({ id }: Workspace) =>
  (User.getUserObject()?.workspaces_rules ?? []).filter(({ workspace_id }) => workspace_id === id)

/** Whether the reader has removed its posts from their general feed. */
export const isSilenced = (workspace: Workspace) => findRules(workspace).some((rule) => rule.is_half_readable)

export async function toggleSilence(workspace: Workspace) {
  if (!workspace.id || !User.isAllowToRead(workspace.id)) return false
  // Silence has no member on the workspace, so it is worked out from the rules before `show`
  // changes them.
  const wasSilenced = isSilenced(workspace)
  return choose(workspace, 'silence', {
    from: wasSilenced,
    to: !wasSilenced,
    show(isOn) {
      // `filter` hands out the rule objects themselves, so this writes to the ones from which
      // `isSilenced` reads.
      for (const rule of findRules(workspace)) rule.is_half_readable = isOn
    },
    send: (isOn) => Workspaces.toggleSilentMode(workspace, User.getUserObject()!, isOn),
    done: (isOn) => (isOn ? 'SILENT_MODE_ON_CALLBACK' : 'SILENT_MODE_OFF_CALLBACK'),
  })
}
