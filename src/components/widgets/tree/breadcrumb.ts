/*
 * Turns what is selected in the tree into links: the way down to the place shown, and the places
 * one level below it. `getBreadcrumb` goes from the categories to the workspace and on to its
 * folders, and stops at the last category when no workspace in it is selected.
 */
import { readFolder, type TreePath } from '@/components/posts/tree/path'
import type { Folder } from '@/services/workspaces/folders/records'
import { isCategoryNode } from '@/services/workspaces/tree/content'
import { orderTopLevelFoldersByName } from '@/services/workspaces/tree/order'
import type { TreeNode } from '@/services/workspaces/tree/records'
import { Tree } from '@/services/workspaces/tree/tree'
import type { Workspace } from '@/services/workspaces/records'

/** A place, and the address of its posts. A workspace has a colour. */
export interface Crumb {
  type: 'category' | 'workspace' | 'folder'
  id: number
  name: string
  href: string
  color?: string | null
}

const toCrumb = (node: TreeNode): Crumb => {
  if (isCategoryNode(node)) {
    const { id, name } = node.category
    return { type: 'category', id, name, href: Tree.getCategoryLink(node.category) }
  }
  const { id, name, icon_color: color } = node.workspace_data.workspace
  return { type: 'workspace', id, name, color, href: Tree.getWorkspaceLink(node.workspace_data) }
}

const toFolder = ({ id, name }: Pick<Folder, 'id' | 'name'>, workspace: Workspace): Crumb => {
  return { type: 'folder', id, name, href: Tree.getFolderLink({ id }, workspace) }
}

/** The way down to the place that the page shows, and the places within it. */
export function getBreadcrumb({ selectedCategories, selectedWorkspace, selectedFolders }: TreePath) {
  const categories = selectedCategories.map((category) => toCrumb({ category: { ...category, workspaces: undefined } }))
  // Without a selected category this is empty, so no workspace is found and both lists come out
  // empty.
  const inCategory = selectedCategories.at(-1)?.workspaces ?? []
  // Compares by identity: a copy of the workspace, even with the same id, isn't found, and the
  // result is that of its category.
  const node = inCategory.find((each) => !isCategoryNode(each) && each.workspace_data.workspace === selectedWorkspace)
  if (!node || isCategoryNode(node)) return { places: categories, children: inCategory.map(toCrumb) }
  const { workspace, folders } = node.workspace_data
  // The deepest selected folder gives the children, or else the workspace with its top-level
  // folders.
  const inner = selectedFolders.length ? selectedFolders.at(-1)!.children : folders
  return {
    places: [...categories, toCrumb(node), ...selectedFolders.map((folder) => toFolder(folder, workspace))],
    children: orderTopLevelFoldersByName(inner).map((entry) => toFolder(readFolder(entry).folder, workspace)),
  }
}
