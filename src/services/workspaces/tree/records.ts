import { listIfSent, mapById, needed, number, shape, type Shape } from '@/core/answerShapes'
import { categoryShape, type Category } from '@/services/workspaces/categories/records'
import type { Folder } from '@/services/workspaces/folders/records'
import { workspaceShape, type Workspace } from '@/services/workspaces/records'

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

const workspaceNodeShape = shape<WorkspaceNode>({
  workspace_data: needed(
    shape<WorkspaceData>({
      workspace: needed(workspaceShape),
      unread_post: listIfSent(number),
      total_posts: number,
      total_comments: number,
      total_likes: number,
      total_reactions: number,
    }),
  ),
  total_posts_since_30_days: number,
  total_posts_since_90_days: number,
})

const categoryNodeShape = shape<CategoryNode>({
  category: needed(categoryShape),
  workspaces: { read: (nodes) => treeShape.read(nodes) },
})

const nodeShape: Shape<TreeNode> = {
  read: (node) => (node && Object.hasOwn(node, 'category') ? categoryNodeShape : workspaceNodeShape).read(node),
}

export const treeShape: Shape<Collection<TreeNode>> = mapById(nodeShape)
