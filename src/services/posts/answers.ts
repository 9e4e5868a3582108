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

/**
 * The files of the post itself that readers see. Pictures that were pasted are marked like a cover; one that is the cover as
 * well has lost the mark. Beside answers, which show their own files, only pasted ones stand.
 */
export function getOwnFiles(post: Post) {
  const { attachments = [], stacked_attachment: cover, workspace_form_input_values: answers = [], content } = post
  const isCover = (file: FileAttachment) => Boolean(cover) && file.hard_name === cover!.hard_name
  if (answers.length) {
    const answered = answers.flatMap(getAnswerFiles).map(({ hard_name }) => hard_name)
    return attachments.filter(
      (file) => Boolean(file.thumbnail) !== isCover(file) && !(isCover(file) && answered.includes(file.hard_name)),
    )
  }
  const shown = attachments.filter((file) => !(file.thumbnail && isCover(file)))
  // Otherwise there would be nothing to see.
  return shown.length || !isEmptyHtml(content) ? shown : attachments
}

export const hasAttachments = ({ attachments, workspace_form_input_values: answers }: Post) =>
  attachments?.length > 0 ||
  answers.some((answer) =>
    getAnswerFiles(answer).some((file) => answer.workspace_form_input.type === 'files' || file.hard_name),
  )
