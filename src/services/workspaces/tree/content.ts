/*
 * Loads the content tree, keeps it in one field and walks through it. An answer is read by
 * treeShape, passes the guard for the latest request and loses its archived places before it is
 * stored. The finders then go down through the categories by recursion, treating lists and records
 * alike, and return flat lists. Workspace nodes in these lists are those of the tree, whereas
 * categories are copies.
 */
import { getCache } from '@/core/cache'
import type { Category } from '@/services/workspaces/categories/records'
import { isArchived } from '@/services/workspaces/archived'
import type { Folder } from '@/services/workspaces/folders/records'
import { Http } from '@/core/http'
import { onlyLatest } from '@/core/request'
import type { Workspace } from '@/services/workspaces/records'
import {
  treeShape,
  type CategoryNode,
  type Collection,
  type FolderEntry,
  type TreeNode,
  type WorkspaceNode,
} from './records'

type Tree = Collection<TreeNode>

// The posts use the same cache: emptying it drops both.
const cache = getCache('posts')

export const isCategoryNode = (node: TreeNode): node is CategoryNode => 'category' in node && Boolean(node.category)
const isWorkspaceNode = (node: TreeNode): node is WorkspaceNode =>
  'workspace_data' in node && Boolean(node.workspace_data)

export const valuesOf = <Item>(collection?: Collection<Item> | null): Item[] => Object.values(collection ?? {})

/**
 * An archived category takes its whole content with it. Categories that stay are copied, workspace
 * nodes are passed on as they are.
 */
function dropArchived(tree: Tree): Tree {
  const kept = Object.entries(tree)
    .filter(([, node]) => !isArchived(isCategoryNode(node) ? node.category : (node.workspace_data?.workspace ?? {})))
    .map(([key, node]) => [
      key,
      isCategoryNode(node) ? { ...node, workspaces: dropArchived(node.workspaces ?? {}) } : node,
    ])
  // Records keep their keys, because order.ts recognises categories by "cat_" in them.
  return Array.isArray(tree) ? kept.map(([, node]) => node as TreeNode) : Object.fromEntries(kept)
}

/**
 * The result has just these fields in spite of its type, so code that needs another one from
 * getOnlyCategory must have it added here.
 */
const pickWorkspace = ({ workspace_data: { workspace } }: WorkspaceNode) => {
  const { id, name, icon_color, has_calendar_view, has_default_calendar_view } = workspace
  const { has_table_view, has_default_table_view, has_tile_view, has_default_tile_view } = workspace
  return {
    id,
    name,
    icon_color,
    has_calendar_view,
    has_default_calendar_view,
    has_table_view,
    has_default_table_view,
    has_tile_view,
    has_default_tile_view,
  } as Workspace
}

const flattenFolders = (entry: FolderEntry): Folder[] => {
  // Whole-number keys come out in ascending order, so the folder at 0 is first in a record too: {
  // 0: a, 1: [b] } gives a, then b.
  const [folder, ...entries] = Object.values(entry) as [Folder, ...FolderEntry[]]
  return [folder, ...entries.flatMap(flattenFolders)]
}

/** The categories, workspaces and folders that the person can see, and functions to find them. */
export class TreeContent {
  /** The latest answer, kept until another person signs in. */
  tree: Tree | null = null
  protected readonly latest = onlyLatest()

  getTree() {
    return this.tree ?? this.getTreeFromServer()
  }

  async getTreeFromServer(): Promise<Tree> {
    const answer = Http.get('/tree', { cache, reads: treeShape })
    // An answer that is no longer wanted, for instance after forget, isn't stored.
    await this.latest(answer, (tree) => void (this.tree = dropArchived(tree ?? {})))
    // If nothing was stored, the caller still gets the answer to its own request.
    return this.tree ?? dropArchived((await answer) ?? {}) // the reactive one, if it's there
  }

  /** For administrators: includes workspaces that they don't read. */
  loadFullTree() {
    // This tree isn't stored and keeps its archived places.
    return Http.get('/full/tree', { reads: treeShape })
  }

  findWorkspaceById(id: number) {
    // Returns a list, empty while no tree is loaded. The ids are compared strictly, so they must
    // be numbers by now.
    return this.getOnlyWorkspace(this.tree).filter(({ workspace_data }) => workspace_data.workspace.id === id)
  }

  /** A flat list: each category comes before its subcategories, and contains its workspaces. */
  getOnlyCategory(collection?: Tree | null): Category[] {
    return valuesOf(collection)
      .filter(isCategoryNode)
      .flatMap(({ category, workspaces }) => [
        { ...category, workspaces: valuesOf(workspaces).filter(isWorkspaceNode).map(pickWorkspace) },
        ...this.getOnlyCategory(workspaces),
      ])
  }

  getOnlyWorkspace(collection?: Tree | null): WorkspaceNode[] {
    // Returns the nodes themselves, so that newPosts.ts and noteVisit can change the unread posts
    // in place.
    return valuesOf(collection).flatMap((node) =>
      isCategoryNode(node) ? this.getOnlyWorkspace(node.workspaces) : isWorkspaceNode(node) ? [node] : [],
    )
  }

  /** A flat list: each folder comes before its subfolders. */
  getOnlyFolder(collection?: Tree | null): Folder[] {
    return this.getOnlyWorkspace(collection).flatMap(({ workspace_data }) =>
      valuesOf(workspace_data.folders).flatMap(flattenFolders),
    )
  }
}
