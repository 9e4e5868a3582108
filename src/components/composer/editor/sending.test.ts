import { expect, test, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import type { AlertEntryOf } from '@/core/alert/records'
import { setUpPlatform } from '@/core/config/setup'
import { RoleStore } from '@/core/roles'
import { answerRequests, withoutWrites } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import type { Workspace } from '@/services/workspaces/records'
import type { EditorDrafts } from './drafts'
import { createEditor } from './editor'
import { submit } from './sending'

test('a post for a few that gets lost on its way asks before others read it', async () => {
  setUpPlatform()
  RoleStore.replace(['HAS_WRITE_IDS'])
  User.user = { id: 1, roles: [] } as unknown as UserRecord
  const workspace = { id: 4, name: 'Direction', workspace_form: null, is_secret: true } as unknown as Workspace
  const place = 'GET /workspaces/4/infos'
  const answers: Record<string, unknown> = { [place]: workspace }
  answers['POST /posts'] = () => {
    answers[place] = { ...workspace, is_secret: false }
    throw new TypeError('Failed to fetch')
  }
  const requests = answerRequests(withoutWrites(answers))
  const editor = createEditor({ workspace })
  editor.form.content = '<p>Le budget</p>'
  const drafts = {
    saveDraft() {},
    getChanges: () => null,
    changeForm: (change: () => void) => change(),
    isBegun: () => true,
    press: () => ({ draft: 'editor.drafts 4', isThere: () => true }),
  } as unknown as EditorDrafts
  const end = submit(editor, drafts)
  await vi.waitFor(() => expect(Alert.alerts).toHaveLength(1))
  const question = Alert.alerts.pop() as AlertEntryOf<'confirm'>
  question.cancel()
  expect(await end).toBe('kept')
  expect(requests.filter(({ name }) => name === 'POST /posts')).toHaveLength(1)
})
