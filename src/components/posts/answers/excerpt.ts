import { t } from '@/core/translations/translate'
import { getAnswerFiles, getOwnFiles } from '@/services/posts/answers'
import type { Post } from '@/services/posts/records'

/** Whether a post consists of answers to a form. One that is older than its workspace's form has a text instead. */
export const isOfForm = ({ workspace, workspace_form_input_values: answers, content }: Post) =>
  Boolean(answers?.length) && (Boolean(workspace?.workspace_form) || !content)

function countFiles(post: Post) {
  const attached = getOwnFiles(post).length
  return isOfForm(post) ? attached + (post.workspace_form_input_values ?? []).flatMap(getAnswerFiles).length : attached
}

/** "Lire la suite, 3 Pièces jointes" */
export function getReadMoreText(post: Post) {
  const count = countFiles(post)
  if (!count) return t('QV_POST_READ_MORE')
  return `${t('QV_POST_READ_MORE')}, ${count} ${t(`FOLDERS_DOCUMENT_TYPE_ATTACHMENT${count > 1 ? 'S' : ''}`)}`
}

export const startsWithFiles = (post: Post) =>
  isOfForm(post) && ['file', 'files'].includes(post.workspace_form_input_values?.[0]?.workspace_form_input.type)
