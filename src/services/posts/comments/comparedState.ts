import type { Comment } from './records'

/** What a moderator's decision about a comment rests on: its words and what comes with them. */
export const toCommentState = ({ content, attachments, link }: Pick<Comment, 'content' | 'attachments' | 'link'>) => [
  content || '',
  (attachments ?? []).map(({ id }) => id ?? null),
  link?.url ?? null,
]
