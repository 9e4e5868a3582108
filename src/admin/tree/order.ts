import { readAnew } from '@/core/sending/readAnew'
import { sendFresh } from '@/core/sending/writes'
import { choose } from '@/services/choices'
import { repeatMoves } from '@/services/repeatMoves'
import { CategoryAdministration } from '@/services/workspaces/categories/administration'
import type { Category } from '@/services/workspaces/categories/records'
import { Tree } from '@/services/workspaces/tree/tree'
import type { WorkspaceNode } from '@/services/workspaces/tree/records'
import { WorkspaceAdministration } from '@/services/workspaces/administration'
import { findBranch, getVisible, placeAmong, toBranches, type Branch } from './branches'
import { refresh } from './content'

interface Source<Item> {
  read: () => Item[]
  write: (items: Item[]) => void
  /** The whole list in a tree, whatever the administrator sees of it. Nothing when it is gone. */
  getIds: (branches?: Branch[]) => number[] | undefined
  send: (ids: number[]) => Promise<unknown>
}

/** An order on the screen, and the whole list that it belongs to. */
interface Shown<Item> {
  items: Item[]
  ids: number[]
}

/** The order of a list that everybody sees. It shows at once, and is saved after a pause. */
class Order<Item> {
  /** As it was before somebody moved something that isn't sent yet. */
  private before: Shown<Item> | null = null

  constructor(private readonly source: Source<Item>) {}

  get items() {
    return this.source.read()
  }
  set items(items) {
    this.before ??= this.getShown()
    this.source.write(items)
  }
  private getShown() {
    return { items: this.source.read(), ids: this.source.getIds()! }
  }

  async store() {
    const to = this.getShown()
    const from = this.before ?? to
    this.before = null
    await choose(this, 'order', {
      from,
      to,
      by: ({ ids }) => ids,
      show: (shown) => {
        if (this.before) this.before = shown
        else this.source.write(shown.items)
      },
      send: (to, stored) => readAnew(() => this.send(stored.ids, to.ids)),
    })
  }

  /** Colleagues may have put the list in another order since the page was loaded. */
  private async send(before: number[], after: number[]) {
    const now = this.source.getIds(toBranches(await Tree.loadFullTree()))
    const joined = now && repeatMoves(before, after, now)
    if (joined) await sendFresh(() => this.source.send(joined))
    if (`${joined}` !== `${after}`) refresh()
  }
}

const idsOf = (branches: Branch[]) => branches.map(({ category }) => Number(category.id))

export const createCategoryOrder = (holder: { branches: Branch[]; category?: Category }) =>
  new Order<Branch>({
    read: () => holder.branches,
    write: (branches) => (holder.branches = branches),
    getIds(branches) {
      const own = branches && holder.category ? findBranch(branches, holder.category.id)?.branches : branches
      return branches ? own && idsOf(own) : idsOf(holder.branches)
    },
    send: (ids) =>
      CategoryAdministration.patchCategoriesPosition(ids.map((categoryId, position) => ({ categoryId, position }))),
  })

export const createWorkspaceOrder = (branch: Branch) =>
  new Order<WorkspaceNode>({
    read: () => getVisible(branch),
    write: (leaves) => (branch.leaves = placeAmong(branch.leaves, leaves)),
    getIds: (branches) =>
      (branches ? findBranch(branches, branch.category.id) : branch)?.leaves.map(({ workspace_data }) =>
        Number(workspace_data.workspace.id),
      ),
    send: (ids) =>
      WorkspaceAdministration.patchWorkspacesPosition({
        workspacesData: ids.map((workspaceId, position) => ({ workspaceId, position })),
      }),
  })
