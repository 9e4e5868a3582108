import { toMoment, type DateInput } from '@/core/moments'
import type { Post } from './records'

export const toTime = (date: DateInput) => (date ? toMoment(date).valueOf() : -Infinity)

export const getConfirmedAt = ({ post_consultation_history: history }: Post) =>
  history?.confirmed ? (history.confirmed_at ?? null) : null

/** When the post or its comments last changed. */
export const getLastChange = ({ edited_at, updated_at, comments = [] }: Post) =>
  [edited_at, updated_at, ...comments.map((comment) => comment.updated_at)].reduce((last, date) =>
    toTime(date) > toTime(last) ? date : last,
  )

/** Whether the reader knows the post as it is by now. */
export function hasReadAll(post: Post) {
  const confirmedAt = getConfirmedAt(post)
  return Boolean(
    post.post_consultation_history?.confirmed && (!confirmedAt || toTime(confirmedAt) >= toTime(getLastChange(post))),
  )
}
