/*
 * Runs sendOnce with a sender whose answer is always lost (status 0) and lets the simulated server
 * lists decide the outcome. The first test sends once and checks that a stored post turns the
 * failure into a success only if it matches the editor. The second sends twice, with the post
 * appearing in between, and counts how often the writer is asked to confirm.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { Alert } from '@/core/alert/alert'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests, refuse } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { Posts } from '@/services/posts/posts'
import type { PostForm } from '@/services/posts/records'
import type { Editor } from './editor'
import { sendOnce } from './findSentPost'

const [me, lea, hugo] = [1, 2, 3].map((id) => ({ id }))
const workspace = { id: 4 }

beforeEach(() => {
  setUpPlatform()
  localStorage.clear()
  User.user = me as UserRecord
})

test.each([
  ['a text', { content: '<p>Bonjour</p>' }, { content: '<p>Bonjour</p>' }, true],
  ['a file alone', { attachments: [{ name: 'plan.pdf' }] }, { attachments: [{ id: 8, name: 'plan.pdf' }] }, true],
  ['another file', { attachments: [{ name: 'plan.pdf' }] }, { attachments: [{ id: 8, name: 'menu.pdf' }] }, false],
  [
    'the same words to somebody else',
    { content: 'Merci !', targetUsers: [lea] },
    { content: 'Merci !', targetUsers: [hugo] },
    false,
  ],
  ['the same words elsewhere', { content: 'Merci !' }, { content: 'Merci !', workspace: { id: 5 } }, false],
])('a server that keeps no answers has stored it: %s is found there, or not', async (_, form, post, isFound) => {
  const editor = reactive({ form, workspace, folder: null }) as unknown as Editor
  // The search skips ids up to Posts.latestId, hence the + 1. The row is spread last so that it
  // can replace the workspace: 5 instead of 4 in the last row.
  const stored = {
    post: { id: Posts.latestId + 1, user: me, workspace, created_at: new Date().toISOString(), ...post },
  }
  // One list fails on purpose: the rows that are found show that the other list is enough.
  answerRequests({
    'GET /users/posts': [stored],
    'GET /users/posts/scheduled': refuse(500),
  })
  const lost = { status: 0 }
  const sent = sendOnce(editor, { draft: 'editor.drafts 4' }, {}, () => Promise.reject(lost))
  await (isFound ? sent : expect(sent).rejects.toBe(lost))
})

// Paragraph tags, false and null drop out of the comparison, so the first row stays the same post.
// Bold tags count: "Les<b>crocus</b>" against "Lescrocus" in the last row.
test.each<[string, PostForm, boolean]>([
  ['nothing', { content: '<p>Les <b>crocus</b></p>', important: false, event: null }, false],
  ['"important"', { important: true }, true],
  ['a date', { postdated_at: '2031-03-15 08:00:00' }, true],
  ['an event', { event: { title: 'Semis' } as PostForm['event'] }, true],
  ['bold words', { content: 'Les crocus' }, true],
])('a post taken up again after a lost answer is the same, unless its writer has added %s', async (_, added, isNew) => {
  const ask = vi.spyOn(Alert, 'showConfirm').mockReset().mockRejectedValue(new Error('cancelBackdrop'))
  const content = 'Les <b>crocus</b>'
  const editor = reactive({ form: { content }, workspace, folder: null }) as unknown as Editor
  const stored = {
    post: { id: Posts.latestId + 1, user: me, workspace, created_at: new Date().toISOString(), content },
  }
  // Handed out by a function, so that the post pushed after the first attempt shows up in the
  // second.
  const posts: object[] = []
  answerRequests({ 'GET /users/posts': () => posts, 'GET /users/posts/scheduled': [] })
  const send = (body: PostForm) =>
    sendOnce(editor, { draft: 'editor.drafts 4' }, body, () => Promise.reject({ status: 0 }))
  await expect(send({ content })).rejects.toMatchObject({ status: 0 })
  posts.push(stored)
  // Only the number of questions matters here, not how this attempt ends.
  await send({ content, ...added }).catch(() => {})
  expect(ask).toHaveBeenCalledTimes(Number(isNew))
})
