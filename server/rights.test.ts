import { afterAll, beforeAll, expect, it } from 'vitest'
import { startServer } from './testing'

let started: Awaited<ReturnType<typeof startServer>>
beforeAll(async () => {
  started = await startServer()
})
afterAll(() => started.server.close())

it('checks the record that an address or a body names before the route runs', async () => {
  const { workspaces, people } = started.server
  const partner = people.byName('external@demo.test')!
  const closed = workspaces.all.find((one) => !workspaces.mayOpen(one, partner))!
  const folder = workspaces.folders.insert({
    workspaceId: closed.id,
    parentId: null,
    name: 'Salaires',
    description: '',
  })

  const visitor = await started.visitor('external@demo.test')
  const statuses = [
    await visitor.get(`/folders/${folder.id}`),
    await visitor.get('/folders/999999'),
    await visitor.post('/folders', { folder_name: 'Moi', workspace_id: String(closed.id) }),
    await visitor.post('/folders', { folder_name: 'Moi' }),
  ].map(({ status }) => status)
  expect(statuses).toEqual([403, 404, 403, 404])

  const manager = await started.visitor('admin@demo.test')
  expect((await manager.get(`/folders/${folder.id}`)).body.name).toBe('Salaires')
})
