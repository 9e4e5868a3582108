import type { Comment } from './records'

export const pageSize = 3
/** Where all comments are shown, older ones than these still wait until somebody asks for them. */
export const longPage = 30

/** Oldest first. Comments of the same second keep their order. */
export const byDate = (one: Comment, other: Comment) =>
  Number(one.created_at > other.created_at) - Number(one.created_at < other.created_at)

/** How many of the oldest comments a page hides, and which page a press on "more" opens. */
export function getPage(count: number, page: number, size = pageSize) {
  const hidden = Math.max(0, count - page * size)
  /** One press shows all remaining comments, if they are few. */
  const endsNext = count <= 3 * size
  return { hidden, endsNext, next: hidden ? (endsNext ? Math.ceil(count / size) : page + 1) : 1 }
}
