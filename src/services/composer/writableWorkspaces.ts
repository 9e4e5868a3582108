import { toRaw } from 'vue'
import type { Category } from '@/services/workspaces/categories/records'
import { isCategoryNode, valuesOf } from '@/services/workspaces/tree/content'
import { orderByPosition, removeEmptyTopLevelCategories } from '@/services/workspaces/tree/order'
import type {
  CategoryNode,
  Collection,
  TreeNode,
  WorkspaceData,
  WorkspaceNode,
} from '@/services/workspaces/tree/records'
import { Tree } from '@/services/workspaces/tree/tree'

/** A category with the workspaces in which the person may write. One without a name comes from booking a slot. */
export type WritableCategory = Partial<Omit<Category, 'workspaces'>> & { workspaces: WorkspaceData[] }

/** Leaves out categories without a workspace to write in. */
const filterWritableWorkspaces = (nodes: TreeNode[]): TreeNode[] =>
  nodes
    .map((node) =>
      isCategoryNode(node) ? { ...node, workspaces: filterWritableWorkspaces(valuesOf(node.workspaces)) } : node,
    )
    .filter((node) => (isCategoryNode(node) ? node.workspaces.length > 0 : node.is_writable))

/** A flat list of categories, each before those within it, without empty ones. */
const processTreeCategories = (nodes: TreeNode[]): WritableCategory[] =>
  nodes
    .filter((node): node is CategoryNode => isCategoryNode(node) && valuesOf(node.workspaces).length > 0)
    .flatMap(({ category, workspaces }) => {
      const children = valuesOf(workspaces)
      const own = children.filter((node): node is WorkspaceNode => !isCategoryNode(node))
      const entry = { ...category, workspaces: own.map(({ workspace_data }) => workspace_data) }
      return [entry, ...processTreeCategories(children)]
    })

/** The most active workspaces first. */
const orderByActivity = (nodes: WorkspaceNode[]) => {
  const compare =
    (name: 'total_posts_since_30_days' | 'total_posts_since_90_days') => (one: WorkspaceNode, other: WorkspaceNode) =>
      (other[name] ?? 0) - (one[name] ?? 0)
  const [recent, earlier] = [compare('total_posts_since_30_days'), compare('total_posts_since_90_days')]
  return [...nodes].sort((one, other) => recent(one, other) || earlier(one, other))
}

/** The categories and workspaces in which the person may write, in their order. */
export function findWritable(tree: Collection<TreeNode>) {
  const nodes = filterWritableWorkspaces(orderByPosition(removeEmptyTopLevelCategories(toRaw(tree))))
  return {
    writableWorkspaces: orderByActivity(Tree.getOnlyWorkspace(nodes)),
    writableWorkspacesByCategories: processTreeCategories(nodes),
  }
}
