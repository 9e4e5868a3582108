import { punctuate } from '@/core/translations/punctuation'
import type { UserRef } from '@/core/user/records'
import { getFirstWords } from './text'
import { getUserName } from './userName'

interface Written {
  user?: Partial<UserRef> | null
  content?: string | null
  /** What a workspace's own form asks for. */
  workspace_form_input_values?: { text?: string | null }[]
}

/**
 * Who has written something, and how it begins: that tells it from all else of the same person, for those who go from one
 * to the next by ear, and before it is deleted.
 */
export function getBeginning({ user, content, workspace_form_input_values: answers = [] }: Written) {
  const author = user ? getUserName(user) : ''
  const words = getFirstWords(content) || getFirstWords(answers.find(({ text }) => text)?.text)
  return author && words ? punctuate(author, ':', words) : author || words
}
