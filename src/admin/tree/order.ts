import { watchPerson } from '@/core/user/person'
import { readAnew } from '@/core/sending/readAnew'
import { sendFresh } from '@/core/sending/writes'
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

/** Repeats in a list, as it is by now, what somebody has moved in it. */
function repeatMove(before: number[], after: number[], now: number[]) {
  const first = before.findIndex((id, index) => id !== after[index])
  const without = (ids: number[], id: number) => `${ids.filter((each) => each !== id)}`
  const moved = [before[first], after[first]].find((id) => without(before, id) === without(after, id))
  // Several were moved before the order was sent: it counts as a whole.
  if (moved === undefined)
    return [...after.filter((id) => now.includes(id)), ...now.filter((id) => !after.includes(id))]
  if (!now.includes(moved)) return now
  const others = now.filter((id) => id !== moved)
  const leader = after.slice(0, after.indexOf(moved)).findLast((id) => others.includes(id))
  return others.toSpliced(leader === undefined ? 0 : others.indexOf(leader) + 1, 0, moved)
}

/** The order of a list that everybody sees: shown at once, saved after a pause, and put back when that fails. */
class Order<Item> {
  /** The order on the server, as long as it differs from the one on the screen. */
  private stored: Item[] | null = null
  /** The whole list as it was before somebody moved something that isn't sent yet. */
  private before: number[] | null = null
  private sending = Promise.resolve(true)

  constructor(private readonly source: Source<Item>) {}

  get items() {
    return this.source.read()
  }
  set items(items) {
    this.stored ??= this.source.read()
    this.before ??= this.source.getIds()!
    this.source.write(items)
  }

  async store() {
    const sorted = this.items
    const isShown = () => this.items.every((item, index) => item === sorted[index])
    const [before, after] = [this.before ?? [], this.source.getIds()!]
    this.before = null
    // One after the other: the last order is the one that stays.
    const isSame = watchPerson()
    const sending = this.sending
      .then(() => (isSame() ? readAnew(() => this.send(before, after)) : undefined))
      .then(
        () => true,
        () => false,
      )
    this.sending = sending
    const isStored = await sending
    if (isStored) {
      this.stored = isShown() ? null : sorted
    } else if (this.stored && isShown()) {
      this.source.write(this.stored)
      this.stored = null
    }
  }

  /** Colleagues may have put the list in another order since the page was loaded. */
  private async send(before: number[], after: number[]) {
    const now = this.source.getIds(toBranches(await Tree.loadFullTree()))
    const joined = now && repeatMove(before, after, now)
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
