import { afterAll, beforeAll, expect, it } from 'vitest'
import { startServer } from '../testing'
import { getFollowRules } from './followRules'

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

it('follows an answer that gets another name, and refuses one that is gone', async () => {
  const { workspaces, store } = started.server
  const admin = await started.visitor('admin@demo.test')
  const works = workspaces.all.find(({ name }) => name === 'Travaux et incidents')!
  const form = workspaces.form(works.formId)!
  const field = form.workspace_form_inputs.find(({ label }) => label === 'Nature')!
  const tags = [{ id: started.server.posts.tags.find(({ admin }) => Boolean(admin))!.id }]
  const trigger = (workspaceFormInputValue: string) => ({
    name: 'Toit',
    tags,
    triggerWorkspaceInputs: [{ workspaceFormInput: { id: field.id }, workspaceFormInputValue }],
  })
  const rule = (value: string) => ({
    workspace: { id: works.id },
    users: '',
    push_type: '1',
    query: [{ field, value }],
  })
  const path = '/workspaces/queries/subscriptions.json'
  await admin.post(path, rule('Toiture'))
  const { id } = (await admin.post('/triggers', trigger('Toiture'))).body
  const values = field.values.map((value) => (value === 'Toiture' ? 'Toit' : value))
  const workspace_form_inputs = form.workspace_form_inputs.map((one) => (one === field ? { ...one, values } : one))
  await admin.post('/workspaces/forms', { workspaceForm: { ...form, workspace_form_inputs }, workspaces: [works] })

  const stored = (await admin.get('/triggers')).body.find((one: { id: number }) => one.id === id)
  expect(stored.triggerWorkspaceInputs[0].workspaceFormInputValue).toBe('Toit')
  expect(getFollowRules(store).all().at(-1)!.query).toEqual([{ field: field.id, value: 'Toit' }])
  const refusal = { status: 409, body: { error: 'UI_VALUE_GONE' } }
  expect(await admin.post('/triggers', trigger('Toiture'))).toMatchObject(refusal)
  expect(await admin.post(path, rule('Toiture'))).toMatchObject(refusal)
})
