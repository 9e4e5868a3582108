/*
 * Sends unusual bodies to a running server and checks the answers and what is stored afterwards.
 * The tests share one server and one admin, so what a test writes is still there for the next.
 * Requests collected in a list are already under way together when `statuses` waits for them, and
 * their results keep the order of the list.
 */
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
  // Here a number stands for a text, and an id is text within its record. The empty `folder_id`
  // ends as null, because `Number('')` is 0.
  const { body } = await admin.post('/folders', { folder_name: 2026, workspace_id, folder_id: '' })
  // `workspaceId` and `parentId` are names of the stored record, not of the body, so both must
  // keep their values.
  await admin.put(`/folders/${body.id}`, { name: 'Plans', description: null, workspaceId: 1, parentId: 5 })
  const stored = { id: body.id, workspaceId: demoWorkspaces.garden, parentId: null, name: 'Plans', description: '' }
  expect(folders.get(body.id)).toEqual(stored)

  const post = started.server.posts.all.find(({ workspaceId }) => workspaceId === demoWorkspaces.garden)!
  const sent = [
    admin.put(`/folders/${body.id}/parent`, { folder_id: 999_999 }),
    admin.put(`/folders/${body.id}/parent`, { folder_id: { name: 'Nulle part' } }),
    admin.put(`/posts/${post.id}/folder`, { folder_id: 999_999 }), // a colleague has deleted it meanwhile
  ]
  // The second body names no id, which counts as null and is allowed, unlike an id that nobody
  // has.
  expect(await statuses(sent)).toEqual([404, 200, 409])
})

it('goes on after bodies that are made to stop it', async () => {
  // These 16,000 brackets are far below the size limit, so size isn't what refuses them. The text
  // of 110,000,000 letters is above the 104,857,600 bytes of `bodyLimit`.
  const nested = `${'['.repeat(8000)}${']'.repeat(8000)}`
  const sent = [`{"name":${nested}}`, `{"name":"${'a'.repeat(110_000_000)}"}`]
  expect(await statuses(sent.map((body) => admin.post('/tracks', body)))).toEqual([400, 413])
})

it('refuses names that nobody has, at every door, and takes long texts', async () => {
  // Must stay longer than `longestLine`, or nothing below is refused.
  const long = 'a'.repeat(10_001)
  const { profiles, people } = started.server
  // The same answer is too long for the first field and fits the second.
  const [line, area] = (['text', 'long_text'] as const).map((type) =>
    profiles.fields.insert({ field_name: type, type, values: [] }),
  )
  const answer = (field: { id: number }) =>
    admin.put('/profile/contents', { profile_contents: [{ id: field.id, value: long }] })
  const upload = (content: string, name: string) => {
    const form = new FormData()
    form.append('file', new Blob([content]), name)
    return admin.post('/attachments', form)
  }
  const { id } = people.byName('admin@demo.test')!
  const refused = [
    admin.put(`/users/${id}`, { user_modify: { job: long } }),
    admin.put(`/users/${id}/admin`, { user: { job: long } }),
    admin.post('/users/registration', { user: { first_name: long } }),
    answer(line),
    upload('a', `${long}.txt`),
  ]
  const answers = await Promise.all(refused)
  expect(answers.map(({ body }) => body.error)).toEqual(refused.map(() => 'REFUSED_TOO_LONG'))
  expect(answers[0].body.errors).toEqual({ 'user_modify.job': ['REFUSED_TOO_LONG'] })
  expect(await statuses([answer(area), admin.post('/posts', { workspace_id: 1, content: long })])).toEqual([200, 200])
})

it('takes no number below its least, and an emptied position as the first', async () => {
  const { organisation, workspaces } = started.server
  const unit = organisation.units.all().at(-1)!
  const save = (position: number | null) =>
    admin.post('/organizationals/units', { organizationalUnit: { id: unit.id, name: unit.name, position } })
  // Storing 3 first shows that the 0 below comes from null and wasn't there before.
  expect(await statuses([save(-1), save(3)])).toEqual([400, 200])
  await save(null)
  expect(organisation.units.get(unit.id)!.position).toBe(0)

  const { id, name, categoryId: category } = workspaces.all.get(1)!
  const keep = (auto_delete_posts_day_number: number) =>
    admin.put(`/workspaces/${id}`, { name, category, auto_delete_posts: true, auto_delete_posts_day_number })
  // Days count from 1, so 0 is refused here, though a position may be 0.
  expect(await statuses([keep(-5), keep(0), keep(1)])).toEqual([400, 400, 200])
})
