import { isEmptyHtml } from '@/core/html'
import type { FileAttachment } from '@/services/files/attachment/records'
import type { WorkspaceFormInputType } from '@/services/workspaces/records'
import { isBlank, type FormPage } from './form'
import type { Post, WorkspaceFormInputValue } from './records'

const isRowOfCollection = (answer: WorkspaceFormInputValue) =>
  answer.workspace_form_input.type === 'collection' && !answer.is_processed

/**
 * The server sends one row for each chosen option of a collection. This joins them into one answer, placed after all
 * others.
 */
export function groupCollections(answers: WorkspaceFormInputValue[] = []) {
  const collections = new Map<number, WorkspaceFormInputValue>()
  for (const { id, order, workspace_form_input, text, qualification } of answers.filter(isRowOfCollection)) {
    const field = workspace_form_input.id
    if (!collections.has(field)) collections.set(field, { is_processed: true, order, workspace_form_input, values: [] })
    collections.get(field)!.values!.push({ id: id!, text: text ?? '', qualification })
  }
  return [...answers.filter((answer) => !isRowOfCollection(answer)), ...collections.values()]
}

/** The answers in the order of the form. */
export const arrangeAnswers = (answers: WorkspaceFormInputValue[]) =>
  groupCollections(answers).sort((one, other) => one.order - other.order)

/** The answers on a page of the form, or all of them if the form has no pages. */
export function getPageAnswers({ start, inputs }: FormPage, answers: WorkspaceFormInputValue[]) {
  if (!start) return answers
  const fields = new Set(inputs.map(({ id }) => id))
  return answers.filter(
    ({ workspace_form_input: { id, type }, address }) => fields.has(id) && (type !== 'position' || Boolean(address)),
  )
}

/** What is known of an answer to a field whose kind isn't. */
export const getStoredText = ({ text, number, date, address }: WorkspaceFormInputValue) =>
  [text, number, date, address].find((value) => !isBlank(value))

const withoutExcerpt: WorkspaceFormInputType[] = ['file', 'files', 'separator', 'recipients', 'position']

/** The first answers that everybody may see in a short preview. */
export const getExcerptAnswers = (answers: WorkspaceFormInputValue[], count: number) =>
  groupCollections(answers)
    .filter(({ workspace_form_input: { type, hidden } }) => !hidden && !withoutExcerpt.includes(type))
    .slice(0, count)

export function getAnswerFiles({ workspace_form_input: { type }, attachment, attachments }: WorkspaceFormInputValue) {
  const files = { file: [attachment], files: attachments }[type as string] ?? []
  return files.filter((file): file is FileAttachment => Boolean(file))
}

/** In older posts, a picture that was pasted or dropped is marked like a cover also where it is the cover: it has to show. */
const marksSince = '2027'

/** Whether readers who open the post don't see this file. */
export const isCoverAlone = (
  { stacked_attachment: cover, created_at }: Pick<Partial<Post>, 'stacked_attachment' | 'created_at'>,
  { thumbnail, hard_name }: FileAttachment,
) => Boolean(thumbnail && cover) && hard_name === cover!.hard_name && !(created_at && created_at < marksSince)

/**
 * The files of the post itself that readers see. Pictures that were pasted are marked like a cover; one that is the cover as
 * well has lost the mark. Beside answers, which show their own files, only pasted ones stand.
 */
export function getOwnFiles(post: Post) {
  const { attachments = [], stacked_attachment: cover, workspace_form_input_values: answers = [], content } = post
  const shown = attachments.filter((file) => !isCoverAlone(post, file))
  if (answers.length) {
    const answered = answers.flatMap(getAnswerFiles).map((file) => file.hard_name)
    const isPasted = ({ thumbnail, hard_name }: FileAttachment) =>
      thumbnail || (Boolean(cover) && hard_name === cover!.hard_name && !answered.includes(hard_name))
    return shown.filter(isPasted)
  }
  // Otherwise there would be nothing to see.
  return shown.length || !isEmptyHtml(content) ? shown : attachments
}

export const hasAttachments = ({ attachments, workspace_form_input_values: answers }: Post) =>
  attachments?.length > 0 ||
  answers.some((answer) =>
    getAnswerFiles(answer).some((file) => answer.workspace_form_input.type === 'files' || file.hard_name),
  )
