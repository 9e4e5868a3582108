import { beforeEach, expect, test } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { RoleStore } from '@/core/roles'
import { answerRequests, refuse } from '@/core/testing'
import type { CategoryNode, WorkspaceNode } from '@/services/workspaces/tree/records'
import { toBranches } from './branches'
import { createWorkspaceOrder } from './order'

const toNode = (id: number, position: number, hidden?: boolean) =>
  ({ workspace_data: { workspace: { id, position, hidden } } }) as WorkspaceNode
const idsOf = (nodes: WorkspaceNode[]) => nodes.map(({ workspace_data }) => workspace_data.workspace.id)

beforeEach(() => {
  setUpPlatform()
  RoleStore.replace(['HAS_DISABLE_DATA_OBFUSCATION'])
})

const createBranch = () => {
  const workspaces = [toNode(1, 0), toNode(3, 2), toNode(2, 1, true), toNode(4, 3)]
  return toBranches([{ category: { id: 9, name: 'Projets' }, workspaces } as CategoryNode])[0]
}

test('the positions of a category count the workspaces that the administrator does not see', async () => {
  const requests = answerRequests({ 'PATCH /workspaces/position': null, 'GET /tree': {} })
  const branch = createBranch()
  const order = createWorkspaceOrder(branch)
  expect(idsOf(order.items)).toEqual([1, 3, 4])
  order.items = [order.items[2], order.items[0], order.items[1]]
  await order.store()
  expect(idsOf(branch.leaves)).toEqual([4, 2, 1, 3])
  expect(JSON.parse(requests[0].body as string).workspacesData).toEqual(
    [4, 2, 1, 3].map((workspaceId, position) => ({ workspaceId, position })),
  )
})

test('a refused order goes back, unless another has come since', async () => {
  answerRequests({ 'PATCH /workspaces/position': () => refuse(500), 'GET /tree': {} })
  const branch = createBranch()
  const order = createWorkspaceOrder(branch)
  order.items = order.items.toReversed()
  const refused = order.store()
  order.items = [order.items[1], order.items[0], order.items[2]]
  await refused
  expect(idsOf(order.items)).toEqual([3, 4, 1])
  await order.store()
  expect(idsOf(order.items)).toEqual([1, 3, 4])
})
