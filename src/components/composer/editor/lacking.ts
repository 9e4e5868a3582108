import { showMissing } from '@/components/ui/controls/firstFault'
import { isComplete } from '@/services/composer/answers'
import { hasSomething } from '@/services/composer/submission'
import type { WorkspaceFormInput } from '@/services/workspaces/records'
import { getInputs, type Editor, type EditorContext } from './editor'

export const isLacking = (editor: Editor, input: WorkspaceFormInput) =>
  editor.displayErrors && !isComplete(input, getInputs(editor), editor.allowUseEmail)

/** Marks what the post lacks and leads to the first of it, on whichever page that is, or beneath the form. */
export async function showLacking({ editor, pages, applicable }: EditorContext) {
  editor.displayErrors = true
  const place = pages.value.findIndex(({ inputs }) =>
    inputs.some((input) => applicable.value.has(input) && isLacking(editor, input)),
  )
  if (place >= 0) editor.currentPage = place + 1
  else if (hasSomething(editor)) editor.showOptions = true // a folder, or a date
  await showMissing()
}
