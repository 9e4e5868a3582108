/*
 * Runs submit and joinPost against a faked server to check what happens to a post between two
 * attempts to send it, and what a correction contains when it leaves. The first test swaps the
 * server's answers in the middle of a failed sending, so the second attempt meets other readers
 * than the first one did. Whether the writer is asked again shows in the alert and in the number
 * of posts requested.
 */
import { expect, test, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import type { AlertEntryOf } from '@/core/alert/records'
import { setUpPlatform } from '@/core/config/setup'
import { RoleStore } from '@/core/roles'
import { Sockets } from '@/core/sockets'
import { answerRequests, refuse, withoutWrites } from '@/core/testing'
import { Translate } from '@/core/translations/translate'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import type { EditedPost } from '@/services/composer/records'
import { noteReaders } from '@/services/workspaces/readers'
import type { Workspace } from '@/services/workspaces/records'
import type { EditorDrafts } from './drafts'
import { createEditor } from './editor'
import { joinPost } from './joinPost'
import { submit } from './sending'

const feed = { id: 4, name: 'Direction', workspace_form: null, reader: 1 }
const secret = { ...feed, is_secret: true }
const direct = { ...feed, subscription_less: true }
const place = 'GET /workspaces/4/infos'
const followers = (...ids: number[]) => ({ 'GET /workspaces/4/followers': { users: ids.map((id) => ({ id })) } })
const account = (name: string) => ({ 'GET /user': { id: 2, first_name: name, last_name: '' } })

// Each row gives the data feed, the server's answers before and after the failure, and the text of
// the expected question, null for none. With the translation cut down to the names alone, the
// third row also shows that a name is escaped: "Paul <3" is asked about as "Paul &lt;3".
test.each([
  ['when its data feed is secret no more', secret, {}, { [place]: feed }, 'UI_FEED_OPENED'],
  ['when others have come', feed, followers(2), followers(2, 3), 'UI_FEED_NEW_READERS'],
  ['when a recipient has left their account to another', direct, account('Ana'), account('Paul <3'), 'Paul &lt;3'],
  ['for nobody new', feed, followers(2, 3), followers(2), null],
  ['for the same recipient', direct, account('Ana'), account('Ana'), null],
])('a post that gets lost on its way asks before it leaves again: %s', async (_, now, before, after, question) => {
  setUpPlatform()
  Translate.texts = { UI_POST_NEW_RECIPIENTS: '{{ names }}' }
  RoleStore.replace(['HAS_WRITE_IDS'])
  User.user = { id: 1, roles: [] } as unknown as UserRecord
  const answers: Record<string, unknown> = { [place]: now, ...before }
  // The first attempt fails as a lost connection does, and only then do the answers change: the
  // checks before it must still see the old readers. A further attempt gets a refusal, which ends
  // the sending.
  answers['POST /posts'] = () => {
    Sockets.heardSince = Date.now()
    Object.assign(answers, after, { 'POST /posts': refuse(400) })
    throw new TypeError('Failed to fetch')
  }
  const requests = answerRequests(withoutWrites(answers))
  const editor = createEditor({ workspace: { ...now } as unknown as Workspace })
  // Has to run while the server still gives its earlier answers, or there would be no difference
  // to find later.
  await noteReaders(editor, Promise.resolve(editor.workspace!))
  Object.assign(editor.form, { content: '<p>Le budget</p>', targetUsers: [{ id: 2, name: 'Ana' }] })
  // Recipients on a data feed that takes none would raise another question first, the one in
  // isOpeningMeant.
  if (now !== direct) editor.form.targetUsers = []
  const drafts = {
    saveDraft() {},
    getChanges: () => null,
    changeForm: (change: () => void) => change(),
    isBegun: () => true,
    press: () => ({ draft: 'editor.drafts 4', isThere: () => true }),
  } as unknown as EditorDrafts
  // Not awaited yet: with a question open, the promise settles only once the alert is answered.
  const end = submit(editor, drafts)
  if (question) {
    await vi.waitFor(() => expect(Alert.alerts).toHaveLength(1))
    const asked = Alert.alerts.pop() as AlertEntryOf<'confirm'>
    expect(asked.text).toBe(question)
    asked.cancel()
  }
  // Both ways end in "kept", by the cancelled question or by the refusal, so the count tells them
  // apart: one request if the writer was asked, two if the post left again.
  expect(await end).toBe('kept')
  expect(requests.filter(({ name }) => name === 'POST /posts')).toHaveLength(question ? 1 : 2)
})

test('a correction leaves without the empty lines at its end, and any other text as it is stored', async () => {
  setUpPlatform()
  User.user = { id: 1, roles: [] } as unknown as UserRecord
  const [before, after] = ['<p>Salut</p><p><br></p>', '<p>Salut à tous</p><p><br></p>'].map((content) => ({ content }))
  const post = { id: 5, ...before, workspace: feed, user: { id: 1 }, attachments: [], comments: [] }
  answerRequests({ 'GET /posts/5': { post } })
  const editor = createEditor({ workspace: feed as unknown as Workspace, form: { ...post } as unknown as EditedPost })
  // Without changes the stored text stays as it is, empty line included. With them the text is the
  // corrected one, less its last empty paragraph.
  const joined = [await joinPost(editor, null), await joinPost(editor, { before, after })]
  expect(joined.map((now) => now?.form.content)).toEqual([before.content, '<p>Salut à tous</p>'])
})
