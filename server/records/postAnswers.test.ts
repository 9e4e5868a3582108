/*
 * Checks against a running demo server that hidden answers of a post stay hidden, survive changes
 * by people who can't see them, and that posts without form answers still show their text. The
 * setup hides two fields, plants a known word in one of them and signs in three people: the
 * author, a colleague with write access and an administrator. The tests share one post, which the
 * second one changes in the store.
 */
import { afterAll, beforeAll, expect, it } from 'vitest'
import { encodeText } from '../../src/core/encoders'
import { demoWorkspaces } from '../demo/workspaces'
import { type Visitor, startServer } from '../testing'
import { allAnswers, storeAnswers } from './postAnswers'
import type { Post } from './posts'

/**
 * Ids of two form fields. The first is answered with text, the second with files.
 */
const [nature, photo] = [13, 18]
const works = demoWorkspaces.works
const secret = 'Amiante'

let started: Awaited<ReturnType<typeof startServer>>
let post: Post
let author: Visitor
let colleague: Visitor
let admin: Visitor
/**
 * Returns the stored object itself, not a copy, so writing to it changes the post.
 */
const answerTo = (inputId: number, one = post) => allAnswers(one).find((answer) => answer.inputId === inputId)

beforeAll(async () => {
  started = await startServer()
  const { posts, workspaces, people } = started.server
  const workspace = workspaces.all.get(works)!
  const accounts = ['employee', 'external', 'admin'].map((name) => started.visitor(`${name}@demo.test`))
  ;[author, colleague, admin] = await Promise.all(accounts)
  // The colleague can read and write here and, with the setting below, edit other people's posts.
  // Without that the change in the second test would be refused for another reason.
  workspaces.setRule(workspace, people.byName('external@demo.test')!, { is_readable: true, is_writable: true })
  workspaces.all.update(works, { allow_writer_to_edit_all_posts: true })
  for (const input of workspaces.forms.get(workspace.formId)!.workspace_form_inputs)
    if ([nature, photo].includes(input.id)) input.hidden = true

  // Any post with an answer to the photo field will do; it also needs one to the other field,
  // which gets the secret word next.
  post = posts.all.find((one) => one.workspaceId === works && Boolean(answerTo(photo, one)))!
  answerTo(nature)!.text = secret
  posts.all.update(post.id, { userId: people.byName('employee@demo.test')!.id })
})
afterAll(() => started.server.close())

it('tells hidden answers and their files to nobody but the author and the managers, at whatever door', async () => {
  const { id, hard_name } = started.server.files.attachments.get(answerTo(photo)!.attachmentIds![0])!
  // The field's id, a comma and the encoded option, as matchesOptions reads it.
  const option = `since=start&query[]=${nature},${encodeText(secret)}`
  // The quote and the comma mark the ends, so that post 12 isn't found in 123 or in a `postId`.
  const record = `"id":${post.id},`
  // With a filter on the hidden answer, the mere presence of the post would tell what it says, so
  // those addresses are searched for the post and not for the word.
  const doors = [
    [`/posts/${post.id}`, secret],
    [`/posts/${post.id}`, hard_name],
    [`/workspaces/${works}/posts?${option}`, record],
    [`/tile/workspace/${works}/posts?${option}`, record],
    [`/posts/table/${works}?filters=${encodeText(`input:${nature}=${secret}`)}`, record],
    [`/meili/search/documents?query=${post.id}&postId=${post.id}`, hard_name],
  ]
  const tells = async (visitor: Visitor, [address, words]: string[]) =>
    JSON.stringify((await visitor.get(address)).body).includes(words)
  // The administrator must find the words, or an address that returns nothing at all would pass.
  // The door is part of the comparison so that a failure names it.
  for (const door of doors)
    expect([door, await tells(admin, door), await tells(colleague, door)]).toEqual([door, true, false])
  expect(await tells(author, doors[0])).toBe(true)

  for (const address of [
    `/download/attachments/${id}/internal.json`,
    `/download/tmp/attachments?hard_name=${hard_name}`,
  ])
    expect([(await admin.get(address)).status, (await colleague.get(address)).status >= 403]).toEqual([200, true])
})

it('keeps what somebody cannot see when they change the post', async () => {
  // Copied, because answerTo gives the stored objects and a later change to them would alter both
  // sides of the comparison.
  const before = structuredClone([answerTo(nature), answerTo(photo)])
  // A text that is older than the form, and an answer that the post has brought from elsewhere.
  const elsewhere = { id: 990, inputId: 99, order: 99, text: 'Ailleurs' }
  const answers = storeAnswers([...allAnswers(post), elsewhere])
  started.server.posts.all.update(post.id, { content: '<p>Avant</p>', answers })
  const { workspace_form_inputs } = started.server.workspaces.form(started.server.workspaces.all.get(works)!.formId)!
  // The hidden text is sent as null, as if it had no answer. Storing the form as it comes would
  // delete it.
  const form = workspace_form_inputs.map(({ id }) => ({ id, value: (id !== nature && answerTo(id)?.text) || null }))
  const answer = await colleague.put(`/posts/${post.id}`, { workspace_form: { workspace_form_inputs: form } })
  expect([answer.status, JSON.stringify(answer.body).includes(secret)]).toEqual([200, false])
  expect([answerTo(nature), answerTo(photo)]).toEqual(before)
  // The content wasn't sent, and field 99 isn't in the form, yet both must remain.
  expect([post.content, answerTo(99)]).toEqual(['<p>Avant</p>', elsewhere])
})

it('shows the text of a post that is older than its form, also as a tile', async () => {
  const { posts, people } = started.server
  const userId = people.byName('admin@demo.test')!.id
  // Added without any answers, so the tile has only the content to take its text from.
  const { id } = posts.add({ workspaceId: works, userId, content: '<p>Avant le formulaire</p>' })
  const { body } = await admin.get(`/tile/workspace/${works}/posts?since=start`)
  const tile = body.posts.find((each: { id: number }) => each.id === id)
  expect(tile.textInputs).toEqual([{ text: '<p>Avant le formulaire</p>' }])
})
