import { quietly } from '@/core/http'
import { Categories } from '@/services/workspaces/categories/categories'
import { Tree } from '@/services/workspaces/tree/tree'
import type { WorkspaceNode } from '@/services/workspaces/tree/records'
import { Workspaces } from '@/services/workspaces/workspaces'
import { getVisible, placeAmong, type Branch } from './branches'

interface Source<Item> {
  read: () => Item[]
  write: (items: Item[]) => void
  send: () => Promise<unknown>
}

/** The order of a list that everybody sees: shown at once, stored when it rests, and put back when that fails. */
class Order<Item> {
  private before: Item[] | null = null
  private sending: Promise<unknown> = Promise.resolve()

  constructor(private readonly source: Source<Item>) {}

  get items() {
    return this.source.read()
  }
  set items(items) {
    this.before ??= this.source.read()
    this.source.write(items)
  }

  async store() {
    const { before, source } = this
    this.before = null
    // One after the other: the last order is the one that stays.
    const sent = this.sending.catch(() => {}).then(() => source.send())
    this.sending = sent
    try {
      await sent
      showNewTree()
    } catch {
      if (this.sending === sent && !this.before && before) source.write(before)
    }
  }
}

/** The menus of the client draw the tree too. */
export function showNewTree() {
  Tree.resetCache()
  quietly(Tree.getTreeFromServer()).catch(() => {})
}

export const createCategoryOrder = (holder: { branches: Branch[] }) =>
  new Order<Branch>({
    read: () => holder.branches,
    write: (branches) => (holder.branches = branches),
    send: () =>
      Categories.patchCategoriesPosition(
        holder.branches.map(({ category }, position) => ({ categoryId: category.id, position })),
      ),
  })

/** Positions count through the whole category, whatever the administrator sees of it. */
export const createWorkspaceOrder = (branch: Branch) =>
  new Order<WorkspaceNode>({
    read: () => getVisible(branch),
    write: (leaves) => (branch.leaves = placeAmong(branch.leaves, leaves)),
    send: () =>
      Workspaces.patchWorkspacesPosition({
        workspacesData: branch.leaves.map(({ workspace_data }, position) => ({
          workspaceId: workspace_data.workspace.id,
          position,
        })),
      }),
  })
