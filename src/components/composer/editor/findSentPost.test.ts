import { beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests, refuse } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import type { Editor } from './editor'
import { sendOnce } from './findSentPost'

const [me, lea, hugo] = [1, 2, 3].map((id) => ({ id }))
const workspace = { id: 4 }

beforeEach(() => {
  setUpPlatform()
  User.user = me as UserRecord
})

const write = (form: object) => reactive({ form, workspace, folder: null }) as unknown as Editor
let lastId = 6 // posts that were known before the first try don't count
const store = (post: object) => ({
  post: { id: ++lastId, user: me, workspace, created_at: new Date().toISOString(), ...post },
})

/** Sends it over a cut line, and then again: what the second try sends. */
async function sendTwice(editor: Editor, stored: object[], correct = () => {}) {
  answerRequests({ 'GET /users/posts': stored, 'GET /users/posts/scheduled': refuse(500) })
  const send = vi.fn().mockRejectedValueOnce({ status: 0 })
  await sendOnce(editor, {}, send).catch(() => {})
  correct()
  await sendOnce(editor, {}, send)
  return send.mock.calls[1]?.[0]
}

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
])('when only the answer was lost, %s is found among the stored posts, or not', async (_, form, post, isFound) => {
  expect((await sendTwice(write(form), [store(post)])) === undefined).toBe(isFound)
})

test('a text that is corrected after a lost answer changes the post, whose writing has an id', async () => {
  const editor = write({ content: 'Bonjuor' })
  const correct = () => (editor.form.content = 'Bonjour')
  expect(await sendTwice(editor, [store({ content: 'Bonjuor' })], correct)).toEqual({ id: lastId })

  const other = write({ content: 'Bonjour', sending_id: 'b' })
  expect(await sendTwice(other, [store({ content: 'Bonjour', sending_id: 'a' })])).toEqual({ sending_id: 'b' })
})
