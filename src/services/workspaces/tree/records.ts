import type { Category } from '@/services/workspaces/categories/records'
import type { Folder } from '@/services/workspaces/folders/records'
import type { Workspace } from '@/services/workspaces/records'

/** The server sends a list, or an object with categories under "cat_<id>" and workspaces under numbers. */
export type Collection<Item> = Record<string, Item> | Item[]

/** The folder itself first, then the entries of its sub-folders; as a list or with the places as keys. */
export type FolderEntry = (Folder | FolderEntry)[] | { [place: string]: Folder | FolderEntry }

export interface WorkspaceData {
  workspace: Workspace
  folders?: Collection<FolderEntry>
  /** Posts that the reader hasn't seen. */
  unread_post?: number[]

  // In the whole tree, for administrators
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
