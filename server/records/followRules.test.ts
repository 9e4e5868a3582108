import { afterAll, beforeAll, expect, it } from 'vitest'
import { startServer } from '../testing'

let started: Awaited<ReturnType<typeof startServer>>
beforeAll(async () => {
  started = await startServer()
})
afterAll(() => started.server.close())

it('tells whom a rule names of the posts that match it, by their answers or by their status', async () => {
  const { workspaces, posts, people, notices, mails } = started.server
  const admin = await started.visitor('admin@demo.test')
  const works = workspaces.all.find(({ name }) => name === 'Travaux et incidents')!
  const employee = people.byName('employee@demo.test')!
  const inputs = workspaces.form(works.formId)!.workspace_form_inputs
  const nature = inputs.find(({ label }) => label === 'Nature')!
  const status = workspaces.statusesOf(works.id)[1]
  const rule = { workspace: { id: works.id }, users: 'employee@demo.test\r\ninconnu@demo.test' }
  const path = '/workspaces/queries/subscriptions.json'
  await admin.post(path, { ...rule, push_type: '1', query: [{ field: nature, value: 'Toiture' }] })
  await admin.post(path, { ...rule, push_type: '0', query: [], post_statuses: [status] })
  expect((await admin.post(path, { ...rule, query: [] })).status).toBe(400)

  const count = () => [
    notices.of(employee.id).filter(({ title }) => title.startsWith('Une actualité que vous suivez')).length,
    mails.all.filter(({ to }) => to === employee.email).length,
  ]
  const before = count()
  const answers: Record<string, string> = { Objet: 'Fuite', Magasin: 'Nantes', Nature: 'Toiture' }
  for (const value of ['Plomberie', 'Toiture']) {
    const workspace_form_inputs = inputs.map((input) => ({
      ...input,
      value: input === nature ? value : (answers[input.label] ?? null),
    }))
    const written = await admin.post('/posts/custom', {
      workspace_id: works.id,
      workspace_form: { workspace_form_inputs },
    })
    expect(written.status).toBe(200)
  }
  expect(count()).toEqual([before[0] + 1, before[1]])
  const post = posts.all.filter(({ workspaceId }) => workspaceId === works.id).at(-1)!
  await admin.put(`/posts/${post.id}/status`, { status_id: status.id })
  expect(count()[1]).toBe(before[1] + 1)
})
