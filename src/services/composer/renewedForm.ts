import { isEmptyHtml } from '@/core/html'
import { isBlank } from '@/services/posts/form'
import { pickOpenings } from '@/services/workspaces/readers'
import type { Workspace, WorkspaceForm, WorkspaceFormInput } from '@/services/workspaces/records'
import { fillForm, isFilled, takeOver } from './answers'
import { isWithServer, toAttachments, type JoinedFile } from '@/services/files/uploads/joinedFiles'
import { getChoices, isEditing } from './options'
import type { Writing } from './records'

/** An answer to a question that is no longer asked. */
export type LostAnswer = Pick<WorkspaceFormInput, 'id' | 'label' | 'type' | 'value'>

/** One kind can hold what was written for the other. */
const isText = ({ type }: WorkspaceFormInput) => type === 'text' || type === 'long_text'

/** Choices that the form doesn't list come from elsewhere, or from the writers. */
const isDropped = (choice: unknown, { values = [] }: WorkspaceFormInput, now: WorkspaceFormInput) =>
  values.includes(choice as string) && Boolean(now.values?.length) && !now.values!.includes(choice as string)

function fits(answered: WorkspaceFormInput, now?: WorkspaceFormInput) {
  if (!now || (answered.type !== now.type && !(isText(answered) && isText(now)))) return false
  const choices = [answered.value].flat().map((choice) => (choice as { value?: unknown } | null)?.value ?? choice)
  return !choices.some((choice) => isDropped(choice, answered, now))
}

/** The form fills in some answers by itself, such as today. */
const isPreset = ({ type, value, default: preset }: WorkspaceFormInput) =>
  isBlank(preset)
    ? type === 'date' && new Date(value as Date).toDateString() === new Date().toDateString()
    : String(value) === String(preset)

const toLost = (answered: WorkspaceFormInput[]): LostAnswer[] =>
  answered
    .filter((input) => isFilled(input) && !isPreset(input))
    .map(({ id, label, type, value }) => ({ id, label, type, value }))

function renewFields(form: WorkspaceForm, now: WorkspaceForm) {
  const before = form.workspace_form_inputs
  const findNow = ({ id }: WorkspaceFormInput) => now.workspace_form_inputs.find((input) => input.id === id)
  const [kept, lost] = [true, false].map((isKept) => before.filter((input) => fits(input, findNow(input)) === isKept))
  for (const input of kept) findNow(input)!.value = input.value
  form.workspace_form_inputs = now.workspace_form_inputs
  return toLost(lost)
}

/** Beside answers, readers see no files but those that stand there like pasted pictures. */
function moveFiles({ form }: Writing, inputs: WorkspaceFormInput[]) {
  const { attachments } = form
  if (!attachments?.length) return
  const isMoved = (file: JoinedFile) => !file.thumbnail && isWithServer(file)
  const files = toAttachments(attachments.filter(isMoved))
  takeOver({ workspace_form_inputs: inputs.filter((input) => !isText(input)) }, { attachments: files })
  const others = attachments.filter((file) => !isMoved(file))
  for (const file of others) file.thumbnail = true
  form.attachments = [...others, ...files.filter(({ thumbnail }) => thumbnail)]
}

/** The data feed has a form since this was begun: what was written and joined becomes its answers. */
export function moveIntoForm(writing: Writing, { workspace_form_inputs: inputs }: WorkspaceForm) {
  const { form } = writing
  const { content } = form
  if (!isEditing(writing)) moveFiles(writing, inputs)
  if (isEmptyHtml(content) || form.workspace_form_input_values?.length) return []
  form.content = null
  if (inputs.some(isText)) return takeOver({ workspace_form_inputs: inputs }, { content }) ?? []
  return [{ id: 0, label: '', type: 'long_text' as const, value: content }]
}

function moveOutOfForm({ form }: Writing, { workspace_form_inputs: inputs }: WorkspaceForm) {
  const text = isEmptyHtml(form.content) && inputs.find((input) => input.type === 'long_text' && isFilled(input))
  if (text) form.content = text.value as string
  return toLost(inputs.filter((input) => input !== text))
}

/**
 * Gives what is being written the data feed's settings and questions as they are by now. Answers stay with their
 * questions; returns those that have no place any more.
 */
export function renewForm(writing: Writing, { workspace_form, folders: _, slots: __, ...settings }: Workspace) {
  const workspace = writing.workspace!
  const before = workspace.workspace_form
  const now = workspace_form ?? null
  Object.assign(workspace, { subscription_less: false }, settings, pickOpenings(settings))
  if (now && isEditing(writing)) fillForm(now, writing.form)
  if (before && now) return renewFields(before, now)
  if (!before && !now) return []
  const { push, email_push, security_level } = getChoices(writing)
  workspace.workspace_form = now
  Object.assign(getChoices(writing), { push, email_push, security_level })
  return now ? moveIntoForm(writing, now) : moveOutOfForm(writing, before!)
}
