import { withoutTags } from '@/core/html'
import { toMoment } from '@/core/moments'
import type { FileAttachment } from '@/services/files/attachment/records'
import { getStoredText, groupCollections } from '@/services/posts/answers'
import { isApplicable, isBlank, type ChosenOption } from '@/services/posts/form'
import type { WorkspaceFormInputValue } from '@/services/posts/records'
import type { WorkspaceForm, WorkspaceFormInput, WorkspaceFormInputType } from '@/services/workspaces/records'

/** Types of fields without an answer. */
const decorations: WorkspaceFormInputType[] = ['page', 'separator', 'line_space', 'title', 'image']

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

/** Fills a stored post's answers into the form to edit them. Fields that were left empty get no default value. */
export function fillForm(form: WorkspaceForm, answers: WorkspaceFormInputValue[]) {
  for (const input of form.workspace_form_inputs) if (input.type !== 'radio') input.value = null
  for (const answer of groupCollections(answers)) {
    const input = form.workspace_form_inputs.find(({ id }) => id === answer.workspace_form_input.id)
    if (input && !decorations.includes(input.type)) input.value = (readAnswer[input.type] ?? getStoredText)(answer)
  }
}

/** Texts and pictures between the questions are sent with the answers. */
export function fillDecorations(form: WorkspaceForm) {
  for (const input of form.workspace_form_inputs) {
    if (input.type === 'title' || input.type === 'image') input.value = input.label
    if (input.type === 'separator' || input.type === 'line_space') input.value = input.type
  }
}

export function isFilled({ type, value }: WorkspaceFormInput) {
  if (type === 'file' || type === 'files')
    return Boolean((value as { attachments?: FileAttachment[] } | null)?.attachments?.length)
  if (type === 'position' && value && typeof value === 'object')
    return !isBlank((value as { address?: string }).address)
  return Array.isArray(value) ? value.length > 0 : !isBlank(value)
}

/** The remaining number of characters of a long text, if the form gives one; its tags don't count. */
export const getTotalCharLeft = ({ limited_character_count, value }: WorkspaceFormInput) =>
  (limited_character_count ?? Infinity) - withoutTags(String(value ?? '')).length

/**
 * Whether a field is filled in well enough to send the post. `hasConsent`: the people named in e-mail fields have
 * agreed.
 */
export function isComplete(input: WorkspaceFormInput, inputs: WorkspaceFormInput[], hasConsent: boolean) {
  // What nobody can fill in here holds nobody up.
  if (!(input.type in readAnswer) || !isApplicable(input, inputs)) return true
  const { type, value } = input
  if (type === 'collection' && input.has_qualified_values && Array.isArray(value))
    if (value.some(({ qualification }: ChosenOption) => isBlank(qualification))) return false
  if (type === 'long_text' && input.has_limited_character_count && getTotalCharLeft(input) < 0) return false
  if (type === 'email' && (input.opportunity_mode || input.recruiting_mode) && !hasConsent) return false
  return !input.require || isFilled(input)
}

export const hasAnswer = (inputs: WorkspaceFormInput[]) =>
  inputs.some((input) => !decorations.includes(input.type) && isFilled(input))

export const isFormComplete = (inputs: WorkspaceFormInput[], hasConsent: boolean) =>
  hasAnswer(inputs) && inputs.every((input) => isComplete(input, inputs, hasConsent))
