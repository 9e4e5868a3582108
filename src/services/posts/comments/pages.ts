import type { Comment } from './records'

const pageSize = 3
/** Up to this number, one press shows all remaining comments. */
const few = 9

/** Oldest first. Comments of the same second keep their order. */
export const byDate = (one: Comment, other: Comment) =>
  Number(one.created_at > other.created_at) - Number(one.created_at < other.created_at)

/** How many of the oldest comments a page hides, and which page a press on "more" opens. */
export function getPage(count: number, page: number) {
  const hidden = Math.max(0, count - page * pageSize)
  if (!hidden) return { hidden, next: 1 }
  return { hidden, next: count > few ? page + 1 : Math.ceil(count / pageSize) }
}
