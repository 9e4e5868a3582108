import { afterAll, beforeAll, expect, it } from 'vitest'
import { startServer, type Visitor } from '../testing'
import { allAnswers } from './postAnswers'
import type { Post } from './posts'
import type { FormInput, Workspace } from './workspaces'

let started: Awaited<ReturnType<typeof startServer>>
let admin: Visitor
let works: Workspace
let inputs: FormInput[]
beforeAll(async () => {
  started = await startServer()
  admin = await started.visitor('admin@demo.test')
  const { workspaces } = started.server
  works = workspaces.all.find(({ name }) => name === 'Travaux et incidents')!
  inputs = workspaces.form(works.formId)!.workspace_form_inputs
})
afterAll(() => started.server.close())

async function createForm(lines: string[], columns: Record<string, string>) {
  const file = new FormData()
  file.append('file', new Blob([lines.join('\n')], { type: 'text/csv' }), 'liste.csv')
  const { body: attachment } = await admin.post('/attachments', file)
  const fields = Object.entries(columns).map(([label, column]) => {
    return { field: inputs.find((input) => input.label === label), column }
  })
  return { attachment, fields }
}
const postsHere = () => started.server.posts.all.filter(({ workspaceId }) => workspaceId === works.id)
const findText = (post: Post, label: string) =>
  allAnswers(post).find(({ inputId }) => inputId === inputs.find((input) => input.label === label)!.id)?.text

it('changes the posts whose numbers a file holds, once none is from elsewhere, and only what the file says', async () => {
  const [post] = postsHere()
  const before = findText(post, 'Objet')
  const other = findText(post, 'Nature') === 'Chauffage' ? 'Toiture' : 'Chauffage'
  const stranger = started.server.posts.all.find(({ workspaceId }) => workspaceId !== works.id)!
  const columns = { Objet: 'B', Nature: 'C' }
  const send = async (lines: string[], dryRun = false) => {
    const updateForm = await createForm(lines, columns)
    return admin.post('/workspaces/update/posts', { updateForm, dryRun, workspaceId: works.id })
  }
  const head = 'ID Actualités;Objet;Nature'
  for (const [lines, refusal] of [
    [['Numéro;Objet;Nature', `${post.id};a;Toiture`], { message: 'NO_POST_ID_COLUMN' }],
    [[head, `${stranger.id};a;Toiture`], { message: 'POSTS_NOT_IN_WORKSPACE', postIds: [String(stranger.id)] }],
    [[head, `${post.id};a;Magie`], { message: 'VALUE_NOT_IN_CHOICES', row: 2, value: 'Magie', input: 'Nature' }],
  ] as const) {
    const answer = await send([...lines])
    expect([answer.status, answer.body]).toEqual([403, expect.objectContaining(refusal)])
  }
  const lines = [head, `${post.id};;${other}`]
  expect((await send(lines, true)).body).toEqual({ total_updated_posts: 1 })
  expect(findText(post, 'Nature')).not.toBe(other)
  await send(lines)
  expect([findText(post, 'Objet'), findText(post, 'Nature')]).toEqual([before, other])
})

it('schedules imported posts for the morning of a day to come', async () => {
  const importForm = { ...(await createForm(['Objet', 'Un', 'Deux'], { Objet: 'A' })), date: '2099-05-04' }
  const count = postsHere().length
  const { body } = await admin.post(`/workspaces/${works.id}/customs/posts`, { importForm, dryRun: false })
  const added = postsHere().slice(count)
  expect([body.total_imported_posts, added.map(({ postdated_at }) => postdated_at)]).toEqual([
    2,
    ['2099-05-04 09:00:00', '2099-05-04 09:00:00'],
  ])
})
