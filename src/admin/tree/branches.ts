import { shallowReactive } from 'vue'
import { User } from '@/core/user/user'
import type { Category } from '@/services/workspaces/categories/records'
import type { Workspace } from '@/services/workspaces/records'
import { isCategoryNode, valuesOf } from '@/services/workspaces/tree/content'
import type { Collection, TreeNode, WorkspaceNode } from '@/services/workspaces/tree/records'

/** A category with what it holds. Only its own members are reactive: hundreds of workspaces lie below. */
export interface Branch {
  category: Category
  branches: Branch[]
  leaves: WorkspaceNode[]
  isOpen: boolean
}

const positionOf = ({ workspace_data: { workspace } }: WorkspaceNode) => Number(workspace.position) || 0

/** Categories stay in the order of the answer, workspaces follow their positions. */
export function toBranches(nodes: Collection<TreeNode> | undefined, openIds: number[] = []): Branch[] {
  return valuesOf(nodes)
    .filter(isCategoryNode)
    .map(({ category, workspaces }) =>
      shallowReactive({
        category,
        branches: toBranches(workspaces, openIds),
        leaves: valuesOf(workspaces)
          .filter((node): node is WorkspaceNode => !isCategoryNode(node))
          .sort((one, other) => positionOf(one) - positionOf(other)),
        isOpen: openIds.includes(Number(category.id)),
      }),
    )
}

export const getOpenIds = (branches: Branch[]): number[] =>
  branches.flatMap(({ category, isOpen, branches: inner }) => [
    ...(isOpen ? [Number(category.id)] : []),
    ...getOpenIds(inner),
  ])

export const findBranch = (branches: Branch[], id: number): Branch | undefined =>
  branches.find(({ category }) => Number(category.id) === Number(id)) ??
  branches.flatMap((branch) => findBranch(branch.branches, id) ?? [])[0]

/** Opens a category with those around it. Returns whether it is there. */
export const openBranch = (branches: Branch[], id: number): boolean =>
  branches.some((branch) => {
    const isThere = Number(branch.category.id) === id || openBranch(branch.branches, id)
    if (isThere) branch.isOpen = true
    return isThere
  })

/** Hidden workspaces are for super-administrators. */
export const isVisible = ({ hidden }: Pick<Workspace, 'hidden'>) => !hidden || User.hasRole('ROLE_SUPER_ADMIN')
export const getVisible = ({ leaves }: Branch) =>
  leaves.filter(({ workspace_data }) => isVisible(workspace_data.workspace))

/** The whole list, in which those that one sees have a new order: the others keep their places. */
export function placeAmong<Item>(all: Item[], sorted: Item[]): Item[] {
  const moved = new Set(sorted)
  const rest = [...sorted]
  return all.map((item) => (moved.has(item) ? rest.shift()! : item))
}

export const isEmpty = ({ branches, leaves }: Branch) => !branches.length && !leaves.length
