/*
 * Offers the dialogs that fit the workspace whose settings are open. The choice rests on the
 * record in `settingsPanel.about`, so a form or status that is only typed in the settings changes
 * nothing here. The status and reaction dialogs get the `OpenWorkspace` itself, the others its
 * record.
 */
import { openFollowRules } from '@/admin/tree/followRules/followRules'
import { importPosts, updatePosts } from '@/admin/tree/imports/postImport'
import { openReactions } from '@/admin/tree/reactions/reactions'
import { openStatuses } from '@/admin/tree/statuses/statuses'
import type { Workspace } from '@/services/workspaces/records'
import { settingsPanel } from './settingsPanel'

interface Tool {
  label: string
  run: () => unknown
}

/** Dialogs that change the stored workspace. What is typed in the settings form isn't part of it yet. */
export function getTools(): Tool[] {
  const { about } = settingsPanel
  // A workspace that is still being made has no id, so nothing is stored that a dialog could
  // change.
  if (!about?.record.id) return []
  const workspace = about.record as Workspace
  const { workspace_form, post_status = [] } = workspace
  // Without a form, one status isn't enough: follow rules need at least two.
  const follows = workspace_form || post_status.length > 1
  return [
    { label: 'WORKSPACE_ADD_POST_STATUS', run: () => openStatuses(about) },
    ...(workspace_form?.id
      ? [
          { label: 'IMPORT_DATA', run: () => importPosts(workspace) },
          { label: 'UPDATE_DATA', run: () => updatePosts(workspace) },
        ]
      : []),
    ...(follows ? [{ label: 'MANAGE_FOLLOWERS', run: () => openFollowRules(workspace) }] : []),
    { label: 'WORKSPACE_EDIT_POST_REACTIONS', run: () => openReactions(about) },
  ]
}
