import { reactive } from 'vue'
import { askBeforeLeaving } from '@/core/start/leaving'
import { User } from '@/core/user/user'
import type { FileAttachment } from '@/services/files/attachment/records'
import type { Comment } from '@/services/posts/comments/records'
import type { Link } from '@/services/files/links/records'

/** A comment that is being written or rewritten. */
export interface Draft {
  content: string
  attachments: FileAttachment[]
  link: Link | null
  /** The text as it was, when a comment is rewritten. */
  readonly original: string
  /** Files on their way to the server. */
  uploads: number
}

/** By what they are written on, so that a card that is folded or drawn anew finds its own again. */
const drafts = reactive(new Map<string, Draft>())

export const hasText = ({ content }: Pick<Draft, 'content'>) => content.replace(/<[^>]*>/g, '') !== ''

export const getDraft = (key: string) => drafts.get(key)

export function startDraft(key: string, { content = '', attachments = [], link = null }: Partial<Comment> = {}) {
  if (!drafts.has(key)) drafts.set(key, { content, attachments: [...attachments], link, original: content, uploads: 0 })
}

export const dropDraft = (key: string) => drafts.delete(key)

export const keyOfComment = ({ id }: Pick<Comment, 'id'>) => `comment ${id}`

askBeforeLeaving({
  isThere: () => [...drafts.values()].some((draft) => draft.content !== draft.original && hasText(draft)),
  question: 'COMMENT_ARE_YOU_SURE_QUIT_WRITING',
  forget: () => drafts.clear(),
})
User.onPersonChange(() => drafts.clear())
