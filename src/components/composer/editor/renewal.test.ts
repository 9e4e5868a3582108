/*
 * Checks two steps of renewal against a data feed that may have changed: when readPlace fetches it
 * again and what it makes of a failure, then which questions getOpened reports once hasNewForm has
 * compared the form with its newer state.
 */
import { expect, test } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests, refuse } from '@/core/testing'
import { getOpenTo } from '@/services/workspaces/readers'
import type { Workspace } from '@/services/workspaces/records'
import type { EditorDrafts } from './drafts'
import { createEditor, getOpened } from './editor'
import { hasNewForm, readPlace } from './renewal'

const later = { postdated_option: true, postdated_at: new Date() }

const place = { id: 4, name: 'Direction' }
const staff = { readable_by_default_for_internals: true }
// The last column is what readPlace yields: a record, nothing, or the status it fails with. A 403
// ends in undefined, whereas a 500 is passed on.
test.each([
  ['for all colleagues', staff, {}, 200, undefined],
  ['for a few', {}, {}, 200, place],
  ['for chosen people', { ...staff, subscription_less: true }, {}, 200, place],
  ['for later', { ...staff, post_can_be_postdated: true }, later, 200, place],
  ['for a few, while the server fails', {}, {}, 500, 500],
  ['for a few, whose writer may not ask', {}, {}, 403, undefined],
])('a data feed is read again before what rests on how it is: a post %s', async (_, settings, form, status, known) => {
  setUpPlatform()
  answerRequests({ 'GET /workspaces/4/infos': refuse(status, place) })
  const workspace = { id: 4, workspace_form: null, ...settings } as unknown as Workspace
  const editor = createEditor({ workspace })
  // The feed counts as read just now, and still the rows with a record expect the server's answer.
  Object.assign(editor, { feed: { openTo: getOpenTo(workspace), at: Date.now() } })
  Object.assign(editor.form, form)
  const answer = await readPlace(editor).catch((failure) => failure.status)
  if (typeof known === 'object') expect(answer).toMatchObject(known)
  else expect(answer).toBe(known)
})

// The question is reported only if it holds an answer and has gone from hidden to visible, as in
// the first row.
test.each([
  ['was given for the managers alone', 'Épuisement', false, ['Motif']],
  ['is still for them', 'Épuisement', true, []],
  ['was never given', '', false, []],
])('an answer that %s: what all readers find by now', async (_, value, hidden, opened) => {
  setUpPlatform()
  const toWorkspace = (changes: object) => {
    // Hidden unless the changes say otherwise: the editor starts with a hidden question, and the
    // second call sets what it is by now.
    const input = { id: 1, type: 'text', label: 'Motif', hidden: true, ...changes }
    return { id: 4, workspace_form: { id: 2, workspace_form_inputs: [input] } } as unknown as Workspace
  }
  const editor = createEditor({ workspace: toWorkspace({ value }) })
  const drafts = { changeForm: (change: () => void) => change(), isBegun: () => true } as unknown as EditorDrafts
  // The newer data feed is handed over as a promise, so this test sets up no server answers.
  await hasNewForm(editor, drafts, Promise.resolve(toWorkspace({ hidden })))
  expect(getOpened(editor).map(({ label }) => label)).toEqual(opened)
})
