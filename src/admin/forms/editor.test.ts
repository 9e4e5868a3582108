/*
 * Checks how the editor of workspace forms saves when the stored form may have changed since it
 * was opened. The server is replaced by spies: getAllWorkspaces plays what colleagues have stored
 * by now, and saveAll or Http.post records what would be sent. The cases cover the merge of both
 * sides, a condition that no longer holds, the report of renamed values and the id of a newly
 * saved form.
 */
import { expect, it, vi } from 'vitest'
import { Http } from '@/core/http'
import { person } from '@/core/user/person'
import { User } from '@/core/user/user'
import type { EditedForm } from '@/services/workspaces/forms/records'
import { WorkspaceForms } from '@/services/workspaces/forms/workspaceForms'
import type { Workspace, WorkspaceForm } from '@/services/workspaces/records'
import { WorkspaceAdministration } from '@/services/workspaces/administration'
import { openEditor } from './editor'

/**
 * Builds the form anew at each call, so that the edits of one side don't leak into the other or
 * into the next test.
 */
const stored = (): WorkspaceForm => ({
  id: 5,
  name: 'Incident',
  workspace_form_inputs: [
    { id: 1, type: 'text', order: 1, label: 'Objet' },
    { id: 2, type: 'radio', order: 2, label: 'Urgence', values: ['Haute', 'Basse'] },
  ],
})
const workspace = (id: number, workspace_form: WorkspaceForm | null, more: Partial<Workspace> = {}) =>
  ({ id, name: `Flux ${id}`, workspace_form, ...more }) as Workspace

// One side renames a field and adds a date, the other renames the form and adds a field. The form
// that is sent must hold all four changes.
it('saves what one person has changed on top of what others have stored meanwhile', async () => {
  Object.assign(User, { user: { id: 1 } })
  const editor = openEditor({ ...stored(), workspaces: [workspace(7, null)] }, [])
  editor.fields[0].label = 'Sujet'
  editor.add('date', true)
  // The date was added at the start, so this is the field that was renamed above. What is typed
  // into the preview must not be sent.
  editor.fields[1].value = 'tried in the preview'

  const now = stored()
  now.name = 'Incidents'
  now.workspace_form_inputs.push({ id: 3, type: 'numeric', order: 3, label: 'Coût' })
  vi.spyOn(WorkspaceAdministration, 'getAllWorkspaces').mockResolvedValue([
    workspace(7, now, { hidden: true }),
    workspace(8, null),
  ])
  const save = vi.spyOn(WorkspaceForms, 'saveAll').mockImplementation(async (form: EditedForm) => {
    // Plays the server, which gives an id to the new field: 4, since the colleague's field already
    // has 3.
    const inputs = form.workspace_form_inputs.map((input) => ({ ...input, id: input.id ?? 4 }))
    return { id: 5, workspace_form_inputs: inputs }
  })
  await editor.save()

  const [sent] = save.mock.calls[0]
  // The workspace is sent as it is stored now, with the colleague's `hidden`, but without its old
  // form. Workspace 8 was never chosen, so it stays out.
  expect(sent).toMatchObject({ id: 5, name: 'Incidents', workspaces: [workspace(7, null, { hidden: true })] })
  expect(sent.workspace_form_inputs.map(({ label, order }) => `${order} ${label}`)).toEqual([
    '1 UI_DATE',
    '2 Sujet',
    '3 Urgence',
    '4 Coût',
  ])
  expect(sent.workspace_form_inputs[1]).not.toHaveProperty('value')
  // The editor takes over the ids that the server gave, in the order sent. Otherwise the date
  // would still count as new at the next save.
  expect(editor.fields.map(({ id }) => id)).toEqual([4, 1, 2, 3])
  expect(editor.isChanged()).toBe(false)
})

it('tells of a condition whose value a colleague has renamed or deleted, and gives it no other', async () => {
  const editor = openEditor({ ...stored(), workspaces: [workspace(7, null)] }, [])
  // A field depends on one before it.
  editor.arrange(editor.fields.toReversed())
  // After the reversal this is field 1, which now depends on the value "Haute" of field 2 before
  // it.
  Object.assign(editor.fields[1], { has_condition: true, input_condition: { id: 2 }, value_condition: 'Haute' })
  const now = stored()
  now.workspace_form_inputs[1].values = ['Urgente', 'Basse']
  vi.spyOn(WorkspaceAdministration, 'getAllWorkspaces').mockImplementation(async () => [workspace(7, now)])
  // The spy may still hold the calls of the test before, which would spoil the check that nothing
  // was sent.
  const save = vi.spyOn(WorkspaceForms, 'saveAll').mockReset()
  await editor.save()
  expect(save).not.toHaveBeenCalled()
  // The editor turns to the field whose condition has failed and leaves its value as it was, for
  // the person to decide.
  expect(editor.current).toMatchObject({ id: 1, value_condition: 'Haute' })
})

it('tells which values have new names only to a server that knows of it', async () => {
  const bodies: { renamedValues?: unknown; workspaceForm: EditedForm }[] = []
  vi.spyOn(Http, 'post').mockImplementation(
    async (_path, body) => void bodies.push(body as (typeof bodies)[0]) as never,
  )
  // The role stands for what the server knows: first without the new names, then with them.
  const knows = vi.spyOn(person, 'hasRole').mockReturnValue(false)
  const { workspace_form_inputs: fields } = stored()
  const form: EditedForm = { name: 'Incident', workspaces: [], workspace_form_inputs: fields }
  // The key is the old name and the value the new one, so this field once had "Forte" where it now
  // has "Haute".
  form.workspace_form_inputs[1].renamed = { Forte: 'Haute' }
  form.workspace_form_inputs[1].values!.push('') // begun, and left empty
  await WorkspaceForms.saveAll(form)
  knows.mockReturnValue(true)
  await WorkspaceForms.saveAll(form)
  expect(bodies.map(({ renamedValues }) => renamedValues)).toEqual([
    undefined,
    [{ inputId: 2, from: 'Forte', to: 'Haute' }],
  ])
  // With or without the role, the form itself goes out the same: the empty value and the `renamed`
  // member are both removed.
  for (const { workspaceForm } of bodies)
    expect(workspaceForm.workspace_form_inputs).toEqual(stored().workspace_form_inputs)
})

// Without a workspace that uses it, a form can't be found through the list of workspaces, so the
// editor has to remember what it saved.
it('gives a form back that no workspace uses, and knows the id of one whose server only says "ok"', async () => {
  Object.assign(User, { user: { id: 1 } })
  const editor = openEditor(undefined, [])
  editor.add('text', false)
  const linked = workspace(7, stored())
  vi.spyOn(WorkspaceAdministration, 'getAllWorkspaces').mockResolvedValue([linked])
  const save = vi.spyOn(WorkspaceForms, 'saveAll')
  save.mockResolvedValue({ id: 9, workspace_form_inputs: [{ id: 12, type: 'text', order: 1, label: 'Texte' }] })
  await editor.save()
  editor.leave()
  // The id 9 is in none of the listed workspaces: the only one there has form 5.
  const reopened = openEditor(undefined, [], 9)
  expect(reopened.form).toMatchObject({ id: 9, workspace_form_inputs: [{ id: 12 }] })
  expect(reopened.isChanged()).toBe(false)

  // Opened without an id, the editor starts empty and not with the form saved before.
  const other = openEditor(undefined, [])
  expect(other.fields).toEqual([])
  other.form.workspaces = [linked]
  save.mockResolvedValue('ok' as unknown as WorkspaceForm)
  await other.save()
  // The answer "ok" holds no id, so it is taken from the chosen workspace, which by now has form 5
  // in the list.
  expect(other.form.id).toBe(5)
})
