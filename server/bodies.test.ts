import { afterAll, beforeAll, expect, it } from 'vitest'
import { demoWorkspaces } from './demo/workspaces'
import { type Visitor, startServer } from './testing'

let started: Awaited<ReturnType<typeof startServer>>
let admin: Visitor
beforeAll(async () => {
  started = await startServer()
  admin = await started.visitor('admin@demo.test')
})
afterAll(() => started.server.close())

const statuses = async (answers: ReturnType<Visitor['post']>[]) =>
  (await Promise.all(answers)).map(({ status }) => status)

it('takes from a body what the route declares', async () => {
  const { folders } = started.server.workspaces
  const workspace_id = { id: String(demoWorkspaces.garden), name: 'Jardin' }
  const { body } = await admin.post('/folders', { folder_name: 2026, workspace_id, folder_id: '' })
  await admin.put(`/folders/${body.id}`, { name: 'Plans', description: null, workspaceId: 1, parentId: 5 })
  const stored = { id: body.id, workspaceId: demoWorkspaces.garden, parentId: null, name: 'Plans', description: '' }
  expect(folders.get(body.id)).toEqual(stored)

  const sent = [
    admin.put(`/folders/${body.id}/parent`, { folder_id: 999_999 }),
    admin.put(`/folders/${body.id}/parent`, { folder_id: { name: 'Nulle part' } }),
  ]
  expect(await statuses(sent)).toEqual([404, 200])
})

it('goes on after bodies that are made to stop it', async () => {
  const nested = `${'['.repeat(8000)}${']'.repeat(8000)}`
  const sent = [`{"name":${nested}}`, `{"name":"${'a'.repeat(110_000_000)}"}`]
  expect(await statuses(sent.map((body) => admin.post('/tracks', body)))).toEqual([400, 413])
})
