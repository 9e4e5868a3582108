/*
 * Checks the list of statuses against a faked server: numbering, moving, saving and the fields of
 * the form. The tests open the settings first, because the status dialog works on
 * `settingsPanel.about` and reports back to it. Requests are recorded, so that what was sent can
 * be compared with what is shown.
 */
import { beforeEach, expect, test } from 'vitest'
import { editSettings, settingsPanel } from '@/admin/tree/settings/settingsPanel'
import { findFaults } from '@/components/ui/form/faults'
import { setUpPlatform } from '@/core/config/setup'
import { Modal, toModalRecord } from '@/core/modal/modal'
import { RoleStore } from '@/core/roles'
import { answerRequests } from '@/core/testing'
import { User } from '@/core/user/user'
import type { Workspace } from '@/services/workspaces/records'
import { getStatusFields, openStatuses, statusPanel } from './statuses'

/**
 * The third status has no order, which makes the dialog number all of them as soon as it opens.
 * The gap between 1 and 3 is closed by the same step.
 */
const workspace = {
  id: 7,
  name: 'Travaux',
  category: { id: 2, name: 'Magasins' },
  post_status: [
    { id: 1, label: 'Reçu', color: 'red', order: 1, tile_order: 1 },
    { id: 2, label: 'Fait', color: 'red', order: 3, tile_order: 2 },
    { id: 3, label: 'Vu', color: 'red' },
  ],
} as Workspace

beforeEach(() => {
  setUpPlatform()
  Object.assign(User, { user: { id: 1, roles: [] } })
  RoleStore.replace(['HAS_DISABLE_DATA_OBFUSCATION'])
  // These are the names that the two panels are created with.
  for (const name of ['admin_workspace_form', 'admin_workspace_post_status']) Modal.register(toModalRecord(name))
})

test('statuses are numbered, move past what one sees, and leave the settings below as they were', async () => {
  const requests = answerRequests({
    'GET /workspaces/7': workspace,
    'PUT /workspaces/7/post/statuses/order': null,
  })
  // One list of pairs for each order that was sent: `[3, 2]` puts status 3 in second place.
  const readOrders = () =>
    requests
      .filter(({ name }) => name.endsWith('order'))
      .map(({ body }) =>
        JSON.parse(body as string).postStatuses.map(({ id, order }: Workspace & { order: number }) => [id, order]),
      )
  // Not awaited, since the promise lasts as long as the dialog. The model is there at once.
  editSettings(workspace)
  const settings = settingsPanel.model!
  settings.name = 'Travaux et incidents'
  const [first, second] = settings.post_status!
  Object.assign(first, { tile_order: 2 })
  Object.assign(second, { tile_order: 1 })

  openStatuses(settingsPanel.about!)
  await statusPanel.request!.opening
  // `start` doesn't wait for the numbering it sends, so the request needs another turn of the
  // event loop to appear.
  await new Promise((resolve) => setTimeout(resolve))
  expect(readOrders()).toEqual([
    [
      [1, 1],
      [2, 2],
      [3, 3],
    ],
  ])

  const [received, done, seen] = statusPanel.about!.statuses
  await statusPanel.about!.move([received, seen, done])
  expect(readOrders()[1]).toEqual([
    [1, 1],
    [3, 2],
    [2, 3],
  ])
  // The new orders have reached the open settings, but the name and the `tile_order` values
  // changed there are still the typed ones.
  expect(settingsPanel.model).toMatchObject({ name: 'Travaux et incidents' })
  const orders = settingsPanel.model!.post_status!.map(({ id, order, tile_order }) => [id, order, tile_order])
  expect(orders).toEqual(
    expect.arrayContaining([
      [1, 1, 2],
      [2, 3, 1],
    ]),
  )
})

test('a moved status keeps the order that a colleague has given the others since, and their new one', async () => {
  const toStatus = (id: number, order: number) => ({ id, order, label: `${id}`, color: 'red', action_label: '' })
  let post_status = [1, 2, 3].map((id) => toStatus(id, id))
  const requests = answerRequests({
    'GET /workspaces/7': () => ({ ...workspace, post_status }),
    'PUT /workspaces/7/post/statuses/order': null,
  })
  editSettings({ ...workspace, post_status })
  openStatuses(settingsPanel.about!)
  await statusPanel.request!.opening
  const [first, second, third] = statusPanel.about!.statuses
  // Meanwhile a colleague has put 3 first and added 4, so the server now has 3, 4, 1, 2.
  post_status = [3, 4, 1, 2].map((id, index) => toStatus(id, index + 1))
  // The user only brought 2 to the front of 1, 2, 3. Repeated on the server's list, that gives 2,
  // 3, 4, 1.
  await statusPanel.about!.move([second, first, third])
  const { body } = requests.find(({ name }) => name.startsWith('PUT'))!
  expect(JSON.parse(body as string).postStatuses.map(({ id }: Workspace) => id)).toEqual([2, 3, 4, 1])
  expect(statusPanel.about!.statuses.map(({ id }) => id)).toEqual([2, 3, 4, 1])
})

test('statuses that are saved while a new order is on its way stay in the list, and keep their new place', async () => {
  const toStatus = (id: number, order: number) => ({ id, order, label: `${id}`, color: 'red', action_label: '' })
  let post_status = [1, 2].map((id) => toStatus(id, id))
  // Replaced when the order is sent; calling it then lets that request finish, so the test decides
  // how long the order is on its way.
  let answer = () => {}
  // The body is spread after the id, so a status that already has one keeps it and only the new
  // one becomes 3.
  const requests = answerRequests({
    'GET /workspaces/7': () => ({ ...workspace, post_status }),
    'PUT /workspaces/7/post/statuses/order': () => new Promise<null>((resolve) => (answer = () => resolve(null))),
    'POST /post/status/7': ({ body }: { body?: unknown }) => ({ id: 3, ...JSON.parse(body as string) }),
  })
  editSettings({ ...workspace, post_status })
  openStatuses(settingsPanel.about!)
  await statusPanel.request!.opening
  const list = statusPanel.about!
  const moved = list.move(list.statuses.toReversed())
  await new Promise((resolve) => setTimeout(resolve))
  // The reversed list is shown before the server has answered, so the first status is now number
  // 2.
  await statusPanel.turnTo(list.statuses[0])
  statusPanel.model!.label = 'Deux'
  // Neither is awaited yet: both wait their turn behind the order, which is still unanswered.
  const saved = [statusPanel.save(), list.save({ label: '3', color: 'red', action_label: '' })]
  await new Promise((resolve) => setTimeout(resolve))
  // What a server that has stored the order would return from now on.
  post_status = [toStatus(2, 1), toStatus(1, 2)]
  answer()
  await Promise.all([moved, ...saved])
  expect(requests.filter(({ name }) => name.startsWith('POST'))).toHaveLength(2)
  // The new status gets 3, one more than the highest order in the list, and status 2 has both its
  // new place and its new label.
  expect(list.statuses.map(({ id, order, label }) => [id, order, label])).toEqual([
    [2, 1, 'Deux'],
    [1, 2, '1'],
    [3, 3, '3'],
  ])
})

// An empty `action_label` is a fault, but one that is missing altogether is accepted. A label of
// only a space counts as empty.
test.each([
  [{ label: 'Vu', color: 'red', action_label: '' }, ['action_label']],
  [{ id: 3, label: 'Vu', color: 'red' }, []],
  [{ label: ' ', color: 'red', action_label: 'Voir' }, ['label']],
])('%j lacks %j', (status, lacking) => {
  expect(Object.keys(findFaults(getStatusFields(), status))).toEqual(lacking)
})
