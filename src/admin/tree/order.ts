import { Categories } from '@/services/workspaces/categories/categories'
import { Tree } from '@/services/workspaces/tree/tree'
import type { WorkspaceNode } from '@/services/workspaces/tree/records'
import { Workspaces } from '@/services/workspaces/workspaces'
import { getVisible, placeAmong, type Branch } from './branches'

interface Source<Item> {
  read: () => Item[]
  write: (items: Item[]) => void
  send: (items: Item[]) => Promise<unknown>
}

/** The order of a list that everybody sees: shown at once, saved after a pause, and put back when that fails. */
class Order<Item> {
  /** The order on the server, as long as it differs from the one on the screen. */
  private stored: Item[] | null = null
  private sending = Promise.resolve(true)

  constructor(private readonly source: Source<Item>) {}

  get items() {
    return this.source.read()
  }
  set items(items) {
    this.stored ??= this.source.read()
    this.source.write(items)
  }

  async store() {
    const sorted = this.items
    const isShown = () => this.items.every((item, index) => item === sorted[index])
    // One after the other: the last order is the one that stays.
    const sending = this.sending
      .then(() => this.source.send(sorted))
      .then(
        () => true,
        () => false,
      )
    this.sending = sending
    const isStored = await sending
    if (isStored) {
      this.stored = isShown() ? null : sorted
      forgetTree()
    } else if (this.stored && isShown()) {
      this.source.write(this.stored)
      this.stored = null
    }
  }
}

/** The menus load the tree again only when they show it: with hundreds of workspaces it is large. */
export function forgetTree() {
  Tree.tree = null
  Tree.resetCache()
}

export const createCategoryOrder = (holder: { branches: Branch[] }) =>
  new Order<Branch>({
    read: () => holder.branches,
    write: (branches) => (holder.branches = branches),
    send: (branches) =>
      Categories.patchCategoriesPosition(
        branches.map(({ category }, position) => ({ categoryId: category.id, position })),
      ),
  })

/** Positions count through the whole category, whatever the administrator sees of it. */
export const createWorkspaceOrder = (branch: Branch) =>
  new Order<WorkspaceNode>({
    read: () => getVisible(branch),
    write: (leaves) => (branch.leaves = placeAmong(branch.leaves, leaves)),
    send: (leaves) =>
      Workspaces.patchWorkspacesPosition({
        workspacesData: placeAmong(branch.leaves, leaves).map(({ workspace_data }, position) => ({
          workspaceId: workspace_data.workspace.id,
          position,
        })),
      }),
  })
