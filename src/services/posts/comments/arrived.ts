import { quietly } from '@/core/http'
import { User } from '@/core/user/user'
import { asRead } from '@/services/drafts/asRead'
import { unlessCut, type Search } from '@/services/drafts/sendNew'
import type { Sent } from '@/services/drafts/unanswered'
import type { Comment } from './records'

type Content = Pick<Comment, 'content' | 'link'> & { attachments?: { name: string; custom_name?: string }[] }

/** Differs once somebody has changed the text, the files or the link. */
export const toMark = ({ content, attachments = [], link }: Content) =>
  JSON.stringify([
    asRead(content),
    attachments.map(({ custom_name, name }) => asRead(custom_name || name)).sort(),
    asRead(link?.url),
  ])

/** Of a comment that announces a new status. */
export const toStatusMark = (statusId?: number) => `status ${statusId}`

/** One's own comment, if it is among these. */
const findSent = (comments: Comment[], { mark, after }: Pick<Sent, 'mark' | 'after'>) =>
  comments.find(
    (comment) =>
      Number(comment.id) > after &&
      User.isMe(comment.user.id) &&
      [toMark(comment), toStatusMark(comment.post_status?.id)].includes(mark),
  )

/** `read` asks for what was commented: live events don't bring what came while the line was cut. */
export const searchComments = (
  getKnown: () => Comment[],
  read: () => Promise<{ comments?: Comment[] } | null | undefined>,
): Search<Comment> => ({
  after: Math.max(0, ...getKnown().map(({ id }) => Number(id))),
  async find(sent) {
    const known = findSent(getKnown(), sent)
    if (known) return known
    const now = await quietly(read()).catch(unlessCut(undefined))
    // Meanwhile, the live channel may have told of it.
    return findSent([...(now?.comments ?? []), ...getKnown()], sent)
  },
})
