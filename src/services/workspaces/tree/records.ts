import type { Category } from '@/services/workspaces/categories/records'
import type { Folder } from '@/services/workspaces/folders/records'
import type { Workspace } from '@/services/workspaces/records'

/**
 * The server sends either a list, or a record in which keys such as "cat_<id>" mean categories and numbers mean
 * workspaces.
 */
export type Collection<Item> = Record<string, Item> | Item[]

/**
 * The folder itself, followed by the entries of its subfolders. The server sends either a list, or a record with
 * positions as keys.
 */
export type FolderEntry = (Folder | FolderEntry)[] | { [place: string]: Folder | FolderEntry }

export interface WorkspaceData {
  workspace: Workspace
  folders?: Collection<FolderEntry>
  /** The ids of unread posts. */
  unread_post?: number[]

  // Only in the full tree, for administrators
  total_posts?: number
  total_comments?: number
  total_likes?: number
  total_reactions?: number
}

export interface WorkspaceNode {
  workspace_data: WorkspaceData
  is_writable?: boolean
  total_posts_since_30_days?: number
  total_posts_since_90_days?: number
}

export interface CategoryNode {
  category: Category
  workspaces?: Collection<TreeNode>
}

export type TreeNode = CategoryNode | WorkspaceNode
