import { isEmptyHtml, toLine, withoutTags } from '@/core/html'
import { toMoment } from '@/core/moments'
import type { UserRef } from '@/core/user/records'
import { User } from '@/core/user/user'
import type { FileAttachment } from '@/services/files/attachment/records'
import { getStoredText, groupCollections } from '@/services/posts/answers'
import { isApplicable, isBlank, type ChosenOption } from '@/services/posts/form'
import type { WorkspaceFormInputValue } from '@/services/posts/records'
import type {
  Workspace,
  WorkspaceForm,
  WorkspaceFormInput,
  WorkspaceFormInputType,
} from '@/services/workspaces/records'
import { isManager } from '@/services/workspaces/rights'
import type { FilesAnswer } from './records'

/** Types of fields without an answer. */
const decorations: WorkspaceFormInputType[] = ['page', 'separator', 'line_space', 'title', 'image']
/** Whether a form asks for anything: nobody can send one that doesn't. */
export const asksAnything = (fields: { type: WorkspaceFormInputType }[]) =>
  fields.some(({ type }) => !decorations.includes(type))

const readText = ({ text }: WorkspaceFormInputValue) => text
const readAnswer: Partial<Record<WorkspaceFormInputType, (answer: WorkspaceFormInputValue) => unknown>> = {
  text: readText,
  long_text: readText,
  email: readText,
  radio: readText,
  select: readText,
  collection: ({ values = [] }): ChosenOption[] =>
    values.map(({ id, text, qualification }) => ({ id, value: text, qualification })),
  file: ({ attachment }) => ({ attachments: attachment ? [attachment] : [] }),
  files: ({ attachments = [] }) => ({ attachments: [...attachments] }),
  position: ({ address, latitude, longitude }) => ({ address, lat: latitude, lng: longitude }),
  date: ({ date }) => (date ? toMoment(date).toDate() : null),
  numeric: ({ number }) => number,
  recipients: ({ recipients = [] }) => [...recipients],
}

interface StoredPost {
  user?: Pick<UserRef, 'id'> | null
  workspace?: Workspace
  workspace_form_input_values?: WorkspaceFormInputValue[]
  content?: string | null
  attachments?: Partial<FileAttachment>[]
}

/** A post may be older than its data feed's form. Its text and files become answers: readers see those alone. */
export function takeOver(
  { workspace_form_inputs: inputs }: Pick<WorkspaceForm, 'workspace_form_inputs'>,
  { content, attachments }: StoredPost,
) {
  const find = (wanted: WorkspaceFormInputType) => inputs.find(({ type }) => type === wanted)
  const [long, short, files] = [find('long_text'), find('text'), find('files')]
  if (!isEmptyHtml(content) && long) long.value = content
  else if (short) short.value = toLine(content ?? '') || null
  // Covers and pasted pictures stand beside the answers.
  const joined = attachments?.filter(({ thumbnail }) => !thumbnail) ?? []
  if (!joined.length) return
  if (files) return void (files.value = { attachments: joined })
  const fileFields = inputs.filter(({ type }) => type === 'file')
  joined.forEach((file, index) => {
    if (fileFields[index]) fileFields[index].value = { attachments: [file] }
    else file.thumbnail = true
  })
}

/** Hidden answers are for the author and the managers. Others may correct the post as well. */
const seesHidden = ({ user, workspace }: StoredPost) =>
  !user || User.isMe(user.id) || User.hasRole('ROLE_ADMIN') || Boolean(workspace && isManager(workspace))

/**
 * Fills a stored post's answers into the form to edit them. Fields that were left empty get no default value. Nobody is
 * asked for an answer that they can't see: it may be there.
 */
export function fillForm(form: WorkspaceForm, post: StoredPost) {
  const answers = post.workspace_form_input_values ?? []
  const isSent = ({ id }: WorkspaceFormInput) => answers.some((answer) => answer.workspace_form_input.id === id)
  if (!seesHidden(post))
    form.workspace_form_inputs = form.workspace_form_inputs.filter((input) => !input.hidden || isSent(input))
  for (const input of form.workspace_form_inputs) if (input.type !== 'radio') input.value = null
  if (!answers.length) takeOver(form, post)
  for (const answer of groupCollections(answers)) {
    const input = form.workspace_form_inputs.find(({ id }) => id === answer.workspace_form_input.id)
    if (input && !decorations.includes(input.type)) input.value = (readAnswer[input.type] ?? getStoredText)(answer)
  }
}

/** Questions that don't show, as the answer on which they rest is another one. */
export const findUnasked = (inputs: WorkspaceFormInput[]) => inputs.filter((input) => !isApplicable(input, inputs))

/** Texts and pictures between the questions are sent with the answers. */
export function fillDecorations(form: WorkspaceForm) {
  for (const input of form.workspace_form_inputs) {
    if (input.type === 'title' || input.type === 'image') input.value = input.label
    if (input.type === 'separator' || input.type === 'line_space') input.value = input.type
  }
}

export function isFilled({ type, value }: WorkspaceFormInput) {
  if (type === 'file' || type === 'files') {
    const { attachments = [], sharedResources = [] } = (value ?? {}) as Partial<FilesAnswer>
    return attachments.length + sharedResources.length > 0
  }
  if (type === 'position' && value && typeof value === 'object')
    return !isBlank((value as { address?: string }).address)
  return Array.isArray(value) ? value.length > 0 : !isBlank(value)
}

/** The remaining number of characters of a long text, if the form gives one; its tags don't count. */
export const getTotalCharLeft = ({ limited_character_count, value }: WorkspaceFormInput) =>
  (limited_character_count ?? Infinity) - withoutTags(String(value ?? '')).length

/** What nobody can fill in here holds nobody up. */
const isAnswerable = (input: WorkspaceFormInput, inputs: WorkspaceFormInput[]) =>
  input.type in readAnswer && isApplicable(input, inputs)

/** What a field lacks before the post can be sent. `hasConsent`: the people named in e-mail fields have agreed. */
function findMissingAnswer(input: WorkspaceFormInput, hasConsent: boolean) {
  const { type, value } = input
  const isUnqualified = ({ qualification }: ChosenOption) => isBlank(qualification)
  if (type === 'collection' && input.has_qualified_values && Array.isArray(value) && value.some(isUnqualified))
    return 'EDITOR_COLLECTION_CHOOSE_QUALIFICATION'
  if (type === 'long_text' && input.has_limited_character_count && getTotalCharLeft(input) < 0)
    return 'UI_TEXT_TOO_LONG'
  if (input.require && !isFilled(input)) return 'WORKSPACE_CUSTOM_FORM_FIELD_REQUIRED'
  return type === 'email' && Boolean(input.opportunity_mode || input.recruiting_mode) && !hasConsent && 'UI_AGREE_FIRST'
}

export const hasAnswer = (inputs: WorkspaceFormInput[]) =>
  inputs.some((input) => !decorations.includes(input.type) && isFilled(input))

/** What the answers to a form lack, by field: "inputs.12". */
export function findMissingAnswers(inputs: WorkspaceFormInput[], hasConsent: boolean) {
  const answerable = inputs.filter((input) => isAnswerable(input, inputs))
  const missing = answerable.map((input): [string, string | false] => [
    `inputs.${input.id}`,
    findMissingAnswer(input, hasConsent),
  ])
  // Even where nothing is asked for, a post says something.
  const asked = inputs.filter((input) => isApplicable(input, inputs))
  if (!hasAnswer(asked) && !missing.some(([, words]) => words))
    missing.push([answerable[0] ? `inputs.${answerable[0].id}` : 'content', 'UI_FILL_IN_ANY'])
  return Object.fromEntries(missing)
}
