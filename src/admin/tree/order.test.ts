/*
 * Checks how a rearranged list of categories or workspaces is shown and stored, with the server's
 * answers set by answerRequests. Each test builds branches from tree nodes, assigns a new list to
 * the items of an order, calls store and compares the ids that are shown or sent. The answer for
 * the full tree matters as much as the PATCH, because store reads that tree before it sends.
 */
import { beforeEach, expect, test } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { RoleStore } from '@/core/roles'
import { answerRequests, refuse } from '@/core/testing'
import type { CategoryNode, WorkspaceNode } from '@/services/workspaces/tree/records'
import { toBranches } from './branches'
import { createCategoryOrder, createWorkspaceOrder } from './order'

const toNode = (id: number, position: number, hidden?: boolean) =>
  ({ workspace_data: { workspace: { id, position, hidden } } }) as WorkspaceNode
const idsOf = (nodes: WorkspaceNode[]) => nodes.map(({ workspace_data }) => workspace_data.workspace.id)

beforeEach(() => {
  setUpPlatform()
  RoleStore.replace(['HAS_DISABLE_DATA_OBFUSCATION'])
})

/**
 * By position these are 1, 2, 3, 4; number 2 is hidden, so only 1, 3, 4 can be moved.
 */
const createNodes = (workspaces = [toNode(1, 0), toNode(3, 2), toNode(2, 1, true), toNode(4, 3)]) => [
  { category: { id: 9, name: 'Projets' }, workspaces } as CategoryNode,
]
const createBranch = () => toBranches(createNodes())[0]
const getSent = (requests: ReturnType<typeof answerRequests>) =>
  JSON.parse(requests.findLast(({ name }) => name.startsWith('PATCH'))!.body as string).workspacesData.map(
    ({ workspaceId }: { workspaceId: number }) => workspaceId,
  )

test('the positions of a category count the workspaces that the administrator does not see', async () => {
  const requests = answerRequests({ 'PATCH /workspaces/position': null, 'GET /full/tree': createNodes() })
  const branch = createBranch()
  const order = createWorkspaceOrder(branch)
  expect(idsOf(order.items)).toEqual([1, 3, 4])
  order.items = [order.items[2], order.items[0], order.items[1]]
  await order.store()
  // The hidden 2 keeps its second place, and 4, 1, 3 fill the places around it.
  expect(idsOf(branch.leaves)).toEqual([4, 2, 1, 3])
  expect(getSent(requests)).toEqual([4, 2, 1, 3])
})

test('what a colleague has put in order meanwhile stays so', async () => {
  const workspaces = [toNode(5, 0), toNode(3, 1), toNode(1, 2), toNode(4, 3)]
  const requests = answerRequests({ 'PATCH /workspaces/position': null, 'GET /full/tree': createNodes(workspaces) })
  const order = createWorkspaceOrder(createBranch())
  // The page moves 4 before 3. The server has 5, 3, 1, 4 by now, so the same move gives 5, 1, 4, 3
  // there.
  order.items = [order.items[0], order.items[2], order.items[1]]
  await order.store()
  expect(getSent(requests)).toEqual([5, 1, 4, 3])
})

test('a refused order goes back, unless another has come since', async () => {
  answerRequests({ 'PATCH /workspaces/position': () => refuse(500), 'GET /full/tree': createNodes() })
  const branch = createBranch()
  const order = createWorkspaceOrder(branch)
  order.items = order.items.toReversed()
  const refused = order.store()
  // This order comes before the refusal, which must not replace it with 1, 3, 4.
  order.items = [order.items[1], order.items[0], order.items[2]]
  await refused
  expect(idsOf(order.items)).toEqual([3, 4, 1])
  await order.store()
  // The way back leads to the last order that was stored, not to the refused 4, 3, 1.
  expect(idsOf(order.items)).toEqual([1, 3, 4])
})

test('what has changed in the tree while an order is sent stays so', async () => {
  const toNodes = (archived_at?: string) => [1, 2].map((id) => ({ category: { id, archived_at } }) as CategoryNode)
  const tree = { branches: toBranches(toNodes()) }
  // Replaces the branches while the PATCH is answered, so the order has to sort the new objects.
  const archive = () => (tree.branches = toBranches(toNodes('2027-01-01')))
  answerRequests({ 'PATCH /categories/position': archive, 'GET /full/tree': toNodes() })
  const order = createCategoryOrder(tree)
  order.items = order.items.toReversed()
  await order.store()
  expect(order.items.map(({ category }) => [category.id, category.archived_at])).toEqual([
    [2, '2027-01-01'],
    [1, '2027-01-01'],
  ])
})
