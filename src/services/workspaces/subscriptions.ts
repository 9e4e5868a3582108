import { toRaw } from 'vue'
import type { WorkspaceRule } from '@/core/user/records'
import type { Category } from './categories/records'
import type { AuthorizedWorkspaceRules, Workspace } from './records'
import { WorkspaceRuleToggle } from './records'
import { isCategoryNode, valuesOf } from './tree/content'
import { removeEmptyTopLevelCategories } from './tree/order'
import type { Collection, TreeNode } from './tree/records'

export type Right = 'is_readable' | 'is_writable' | 'is_half_readable'

export const rights: { name: Right; title: string; code: WorkspaceRuleToggle }[] = [
  { name: 'is_readable', title: 'PROFILE_SUBSCRIPTIONS_READ_TITLE', code: WorkspaceRuleToggle.read },
  { name: 'is_writable', title: 'PROFILE_SUBSCRIPTIONS_WRITE_TITLE', code: WorkspaceRuleToggle.write },
  { name: 'is_half_readable', title: 'PROFILE_SUBSCRIPTIONS_HALF_READ_TITLE', code: WorkspaceRuleToggle.silent },
]

/** Looks through the plain records: each row of hundreds does so several times. */
export const findRule = (rules: WorkspaceRule[], { id }: Pick<Workspace, 'id'>): WorkspaceRule | undefined =>
  rules[toRaw(rules).findIndex((rule) => Number(rule.workspace_id) === Number(id))]

/** Whether the workspace lets the person change this right. Some workspaces allow it only for certain groups. */
export function mayChange(right: Right, workspace: Workspace, rule?: WorkspaceRule) {
  const isIn = (answer?: boolean) => answer ?? true
  if (right === 'is_readable')
    return Boolean(workspace.subscription_management_read_by_user) && isIn(workspace.is_user_in_ous_for_read_management)
  if (right === 'is_writable')
    return (
      Boolean(workspace.subscription_management_write_by_user) && isIn(workspace.is_user_in_ous_for_write_management)
    )
  const canMute = Boolean(workspace.silent_mode && rule?.is_readable)
  return canMute && isIn(workspace.is_user_in_ous_for_half_read_management)
}

export interface CategoryOfFeeds {
  category: Category
  workspaces: Workspace[]
}

/** All categories that aren't empty, each with the workspaces directly in it. */
function flatten(tree: Collection<TreeNode>): CategoryOfFeeds[] {
  return valuesOf(tree)
    .filter(isCategoryNode)
    .flatMap(({ category, workspaces }) => {
      const children = valuesOf(workspaces)
      if (!children.length) return []
      const own = children.flatMap((node) => (isCategoryNode(node) ? [] : node.workspace_data.workspace))
      return [{ category, workspaces: own }, ...flatten(workspaces!)]
    })
}

const getPosition = ({ position }: { position?: number | null }) => position ?? 0

/** The person's workspaces by category. The rules from the server may add some to those of the tree. */
export function getFeeds(tree: Collection<TreeNode>, authorized: AuthorizedWorkspaceRules, rules: WorkspaceRule[]) {
  const feeds = flatten(removeEmptyTopLevelCategories(tree))
  for (const [categoryId, { workspaceRules = [] }] of Object.entries(authorized)) {
    const added = workspaceRules.map(({ workspace }) => workspace)
    const known = feeds.find(({ category }) => Number(category.id) === Number(categoryId))
    if (!known) {
      if (added.length) feeds.push({ category: added[0].category, workspaces: added })
      continue
    }
    // The records that come with the rules also say who may manage which right, so they replace those of the tree.
    const others = known.workspaces.map((workspace) => added.find(({ id }) => id === workspace.id) ?? workspace)
    known.workspaces = [...others, ...added.filter(({ id }) => !others.some((workspace) => workspace.id === id))]
  }
  const concerns = (workspace: Workspace) => {
    const rule = findRule(rules, workspace)
    return rights.some(({ name }) => rule?.[name] || mayChange(name, workspace, rule))
  }
  return feeds
    .sort((one, other) => getPosition(one.category) - getPosition(other.category))
    .map(({ category, workspaces }) => ({
      category,
      workspaces: workspaces.filter(concerns).sort((one, other) => getPosition(one) - getPosition(other)),
    }))
}

/** Which categories are unfolded at first. */
export function isUnfolded(open: string, categoryIds: (number | string)[], categoryId: number, index: number) {
  if (open === 'all-closed') return false
  if (open === 'first-opened') return index === 0
  return open !== 'one-opened' || categoryIds.map(String).includes(String(categoryId))
}
