/*
 * Flattens what the editor keeps in several places into one record and writes such a record back.
 * The form's own keys lie at the top level, with folder, event switch, answers and choices beside
 * them, so two states can be compared as plain objects.
 */
import { getChoices } from '@/services/composer/options'
import type { EditedPost } from '@/services/composer/records'
import type { Folder } from '@/services/workspaces/folders/records'
import type { WorkspaceFormInput } from '@/services/workspaces/records'
import { getInputs, type Editor } from './editor'

interface EditorFields extends EditedPost {
  chosenFolder: Folder | null
  hasEvent: boolean
  answers: Pick<WorkspaceFormInput, 'id' | 'value'>[]
  /** What a workspace's own form holds beside the answers. */
  choices: object
}

/** All that a writer may change of a post, wherever the editor keeps it. */
export function toFields(editor: Editor): EditorFields {
  const { push = false, email_push = false, security_level } = getChoices(editor)
  return {
    ...editor.form,
    chosenFolder: editor.folder,
    hasEvent: editor.hasEvent,
    answers: getInputs(editor).map(({ id, value }) => ({ id, value })),
    choices: editor.workspace?.workspace_form ? { push, email_push, security_level } : {},
  }
}

export function putFields(editor: Editor, { chosenFolder, hasEvent, answers, choices, ...form }: EditorFields) {
  // Merges: a key that the record lacks keeps its present value in the form.
  Object.assign(editor.form, form)
  Object.assign(editor, { folder: chosenFolder, hasEvent })
  // An input without a matching answer is emptied, while 0 and false survive the ??.
  for (const input of getInputs(editor)) input.value = answers.find(({ id }) => id === input.id)?.value ?? null
  if (editor.workspace?.workspace_form) Object.assign(editor.workspace.workspace_form, choices)
}
