import { FollowRules } from '@/admin/tree/followRules/followRules'
import { importPosts, updatePosts } from '@/admin/tree/imports/postImport'
import { Reactions } from '@/admin/tree/reactions/reactions'
import { Statuses } from '@/admin/tree/statuses/statuses'
import type { Workspace } from '@/services/workspaces/records'
import { opened } from './settingsPanel'

interface Tool {
  label: string
  run: () => unknown
}

/** Dialogs that change the stored workspace. What is typed in the settings form isn't part of it yet. */
export function getTools(): Tool[] {
  const workspace = opened.value as Workspace
  if (!workspace.id) return []
  const { workspace_form, post_status = [] } = workspace
  const follows = workspace_form || post_status.length > 1
  return [
    { label: 'WORKSPACE_ADD_POST_STATUS', run: () => Statuses.open(workspace) },
    ...(workspace_form?.id
      ? [
          { label: 'IMPORT_DATA', run: () => importPosts(workspace) },
          { label: 'UPDATE_DATA', run: () => updatePosts(workspace) },
        ]
      : []),
    ...(follows ? [{ label: 'MANAGE_FOLLOWERS', run: () => FollowRules.open(workspace) }] : []),
    { label: 'WORKSPACE_EDIT_POST_REACTIONS', run: () => Reactions.open(workspace) },
  ]
}
