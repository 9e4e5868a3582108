/*
 * Checks which posts a trigger is meant for, and that its conditions outlive what they refer to.
 * The first test hands plain objects to `isMeant`; the second goes through the server as an
 * administrator: it saves a rule, deletes a folder and a form field that the rule names, and saves
 * again.
 */
import { expect, it } from 'vitest'
import { storeAnswers } from './postAnswers'
import { startServer } from '../testing'
import { isMeant, type StoredTrigger } from './triggers'

const blank = { id: 1, name: '', enabled: true, tagIds: [1], categoryIds: [], workspaceIds: [], folderIds: [] }
const answer = (inputId: number, text: string) => ({ id: inputId * 10, inputId, order: 1, text })
/**
 * The post is in no folder, so a trigger that asks for folder 4 finds nothing to match.
 */
const post = { categoryId: 2, workspaceId: 7, folderId: null, answers: storeAnswers([answer(13, 'Plomberie')]) }
const plumbing = { id: 1, inputId: 13, value: 'Plomberie' }
const roof = { id: 2, inputId: 13, value: 'Toiture' }

// Each row is laid over a trigger without conditions. Places are alternatives: category 9 fails,
// but workspace 7 matches. Answers are alternatives too. A place and an answer are both needed,
// though, so workspace 7 with "Toiture" fails.
it.each<[string, Partial<StoredTrigger>, boolean]>([
  ['nothing', {}, false],
  ['its category', { categoryIds: [2] }, true],
  ['its workspace or another category', { categoryIds: [9], workspaceIds: [7] }, true],
  ['another folder', { folderIds: [4] }, false],
  ['one of two answers', { answers: [roof, plumbing] }, true],
  ['its workspace and another answer', { workspaceIds: [7], answers: [roof] }, false],
  ['the same words in another field', { answers: [{ ...plumbing, inputId: 14 }] }, false],
])('a trigger that asks for %s', (_name, asked, expected) => {
  expect(isMeant({ ...blank, answers: [], ...asked }, post)).toBe(expected)
})

it('keeps the conditions whose folder or field has been deleted, by name, whatever else is saved', async () => {
  const { server, visitor } = await startServer()
  const admin = await visitor('admin@demo.test')
  const { folders, forms } = server.workspaces
  const [folder, other] = folders.all()
  const form = forms.all()[0]
  const [input] = form.workspace_form_inputs
  const condition = { workspaceFormInput: { id: input.id }, workspaceFormInputValue: input.values[0] ?? 'Oui' }
  const [rule] = (await admin.get('/triggers')).body
  const save = (changes: object) => admin.put(`/triggers/${rule.id}`, { ...rule, ...changes })
  const { body: stored } = await save({ folders: [folder], triggerWorkspaceInputs: [condition] })
  expect(stored.folders[0].name).toBe(folder.name)

  folders.remove(folder.id)
  folders.remove(other.id)
  forms.update(form.id, { workspace_form_inputs: form.workspace_form_inputs.slice(1) })
  const listed = (await admin.get('/triggers')).body[0]
  const renamed = await save({ ...listed, name: 'Autre nom' })
  expect(renamed.body).toEqual({ ...stored, name: 'Autre nom' })
  // `other` was never among the conditions, so it is refused once deleted, while the deleted
  // `folder` passed in the save above.
  expect(await save({ folders: [folder, other] })).toMatchObject({
    status: 409,
    body: { errors: { folders: ['REFUSED_FOLDER'] } },
  })
  server.close()
})
