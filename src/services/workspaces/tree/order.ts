import { compareTexts } from '@/core/compareTexts'
import type { Folder } from '@/services/workspaces/folders/records'
import { isCategoryNode, valuesOf } from './content'
import type { CategoryNode, Collection, FolderEntry, TreeNode } from './records'

const isCategoryKey = (key: string) => key.includes('cat_')

const reduce = (node: CategoryNode): CategoryNode => ({
  ...node,
  workspaces: node.workspaces && removeEmptyTopLevelCategories(node.workspaces),
})

/**
 * Replaces categories that have no workspaces of their own with their subcategories, and marks these. Such a category
 * can only be recognised by the keys of the server's answer, so call this before sorting.
 */
export function removeEmptyTopLevelCategories(collection: Collection<TreeNode>): Collection<TreeNode> {
  if (Array.isArray(collection)) return collection
  const result: Record<string, TreeNode> = {}
  for (const [key, node] of Object.entries(collection)) {
    const children = isCategoryKey(key) && isCategoryNode(node) ? node.workspaces : null
    if (!children || Array.isArray(children)) result[key] = node
    else if (Object.keys(children).every(isCategoryKey))
      for (const [childKey, child] of Object.entries(children as Record<string, CategoryNode>))
        result[childKey] = reduce({ ...child, category: { ...child.category, hasHiddenParent: true } })
    else result[key] = reduce(node as CategoryNode)
  }
  return result
}

/** Categories come before workspaces. */
function getPosition(node: TreeNode) {
  if (isCategoryNode(node)) return Number(node.category.position ?? node.category.order) || 0
  return 1000 + (Number(node.workspace_data?.workspace.position) || 0)
}

/** Turns the tree into lists, in the order set by administrators. */
export function orderByPosition(collection?: Collection<TreeNode> | null): TreeNode[] {
  return valuesOf(collection)
    .map((node) => (isCategoryNode(node) ? { ...node, workspaces: orderByPosition(node.workspaces) } : node))
    .sort((one, other) => getPosition(one) - getPosition(other))
}

const getName = (entry: FolderEntry) => (Object.values(entry)[0] as Folder | undefined)?.name ?? ''

export const orderTopLevelFoldersByName = (entries?: Collection<FolderEntry> | null) =>
  valuesOf(entries).sort((one, other) => compareTexts(getName(one), getName(other)))

/** The subfolders of a folder, sorted by name. */
export const orderFoldersByName = (entry: FolderEntry) =>
  orderTopLevelFoldersByName(Object.values(entry).slice(1) as FolderEntry[])
