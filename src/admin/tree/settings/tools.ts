import { Reactions } from '@/admin/tree/reactions/reactions'
import { Statuses } from '@/admin/tree/statuses/statuses'
import type { Workspace } from '@/services/workspaces/records'
import { opened } from './settingsPanel'

interface Tool {
  label: string
  run: () => unknown
}

/** They change what is stored, whatever the form above it holds. */
export function getTools(): Tool[] {
  const workspace = opened.value as Workspace
  if (!workspace.id) return []
  return [
    { label: 'WORKSPACE_ADD_POST_STATUS', run: () => Statuses.open(workspace) },
    { label: 'WORKSPACE_EDIT_POST_REACTIONS', run: () => Reactions.open(workspace) },
  ]
}
