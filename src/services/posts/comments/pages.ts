import type { Comment } from './records'

const pageSize = 3
/** Up to here, one press shows all that is left. */
const few = 9

/** Oldest first; those of one second keep their order. */
export const byDate = (one: Comment, other: Comment) =>
  Number(one.created_at > other.created_at) - Number(one.created_at < other.created_at)

/** How many of so many comments a page leaves out, the oldest ones, and the page that a press leads to. */
export function getPage(count: number, page: number) {
  const hidden = Math.max(0, count - page * pageSize)
  if (!hidden) return { hidden, next: 1 }
  return { hidden, next: count > few ? page + 1 : Math.ceil(count / pageSize) }
}
