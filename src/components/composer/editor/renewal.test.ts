import { expect, test } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests, refuse } from '@/core/testing'
import type { Workspace } from '@/services/workspaces/records'
import type { EditorDrafts } from './drafts'
import { createEditor, getOpened } from './editor'
import { hasNewForm, readPlace } from './renewal'

const later = { postdated_option: true, postdated_at: new Date() }

test.each([
  ['for all', {}, {}, false, 500, null],
  ['for a few', { is_secret: true }, {}, false, 500, 500],
  ['for chosen people', { subscription_less: true }, {}, false, 500, 500],
  ['for later', { post_can_be_postdated: true }, later, false, 500, 500],
  ['for a few, which is only a draft', { is_secret: true }, {}, true, 500, null],
  ['for a few, whose writer may not ask', { is_secret: true }, {}, false, 403, null],
])('a server that says nothing of a data feed: a post %s', async (_, settings, form, isDraft, status, held) => {
  setUpPlatform()
  answerRequests({ 'GET /workspaces/4/infos': refuse(status) })
  const workspace = { id: 4, workspace_form: null, ...settings } as unknown as Workspace
  const editor = createEditor({ workspace })
  Object.assign(editor.form, form)
  const place = readPlace(editor, isDraft).catch((failure) => failure.status)
  expect(await place).toBe(held)
})

test.each([
  ['was given for the managers alone', 'Épuisement', false, ['Motif']],
  ['is still for them', 'Épuisement', true, []],
  ['was never given', '', false, []],
])('an answer that %s: what all readers find by now', async (_, value, hidden, opened) => {
  setUpPlatform()
  const toWorkspace = (changes: object) => {
    const input = { id: 1, type: 'text', label: 'Motif', hidden: true, ...changes }
    return { id: 4, workspace_form: { id: 2, workspace_form_inputs: [input] } } as unknown as Workspace
  }
  const editor = createEditor({ workspace: toWorkspace({ value }) })
  const drafts = { changeForm: (change: () => void) => change(), isBegun: () => true } as unknown as EditorDrafts
  await hasNewForm(editor, drafts, Promise.resolve(toWorkspace({ hidden })))
  expect(getOpened(editor).map(({ label }) => label)).toEqual(opened)
})
