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
  getId: (item: Item) => number
  /** The whole list in a tree, whatever the administrator sees of it. Nothing when it is gone. */
  getIds: (branches?: Branch[]) => number[] | undefined
  send: (ids: number[]) => Promise<unknown>
}

/** The order of a list that everybody sees. It shows at once, and is saved after a pause. */
class Order<Item> {
  /** As it was before somebody moved something that isn't sent yet. */
  private before: number[] | null = null

  constructor(private readonly source: Source<Item>) {}

  get items() {
    return this.source.read()
  }
  set items(items) {
    this.before ??= this.source.getIds()!
    this.source.write(items)
  }

  /** The tree may have been loaded again since: what it holds stays as it is by now. */
  private show(ids: number[]) {
    const { read, write, getId } = this.source
    const toPlace = (item: Item) => ids.indexOf(getId(item)) + 1 || ids.length + 1
    write(read().toSorted((one, other) => toPlace(one) - toPlace(other)))
  }

  async store() {
    const to = this.source.getIds()!
    const from = this.before ?? to
    this.before = null
    await choose(this, 'order', {
      from,
      to,
      show: (ids) => {
        if (this.before) this.before = ids
        else this.show(ids)
      },
      send: (to, stored) => readAnew(() => this.send(stored, to)),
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

const idOfBranch = ({ category }: Branch) => Number(category.id)
const idOfNode = ({ workspace_data }: WorkspaceNode) => Number(workspace_data.workspace.id)

export const createCategoryOrder = (holder: { branches: Branch[]; category?: Category }) =>
  new Order<Branch>({
    read: () => holder.branches,
    write: (branches) => (holder.branches = branches),
    getId: idOfBranch,
    getIds(branches) {
      const own = branches && holder.category ? findBranch(branches, holder.category.id)?.branches : branches
      return (branches ? own : holder.branches)?.map(idOfBranch)
    },
    send: (ids) =>
      CategoryAdministration.patchCategoriesPosition(ids.map((categoryId, position) => ({ categoryId, position }))),
  })

export const createWorkspaceOrder = (branch: Branch) =>
  new Order<WorkspaceNode>({
    read: () => getVisible(branch),
    write: (leaves) => (branch.leaves = placeAmong(branch.leaves, leaves)),
    getId: idOfNode,
    getIds: (branches) => (branches ? findBranch(branches, branch.category.id) : branch)?.leaves.map(idOfNode),
    send: (ids) =>
      WorkspaceAdministration.patchWorkspacesPosition({
        workspacesData: ids.map((workspaceId, position) => ({ workspaceId, position })),
      }),
  })
