import { ignoreOlderAnswers, noteJustChanged } from '@/services/registry'
import { byDate } from './pages'
import type { Comment, Commented } from './records'

/** What a comment under review was written on. Servers name posts and campaigns only, not articles for example. */
export const getReviewedObject = ({ post, campaign }: Comment): Commented =>
  post ?? (campaign as Commented | undefined) ?? { id: 0, type: 'unknown' }

/** Updates a comment, except its likes: live events update those, and may be newer than this answer. */
export function renewComment(
  comment: Comment,
  { likes: _likes, likers: _likers, alreadyLiked: _own, ...news }: Comment,
) {
  Object.assign(comment, news)
}

/** Puts it among the others, by date. */
function insertComment(comments: Comment[], comment: Comment) {
  const before = comments.findLastIndex((other) => (byDate(other, comment) || other.id - comment.id) < 0)
  comments.splice(before + 1, 0, comment)
}

/** Takes a comment off the page that has been deleted. */
export function removeComment(object: Pick<Commented, 'comments'>, id: number | string) {
  object.comments = object.comments?.filter((comment) => Number(comment.id) !== Number(id))
  noteJustChanged(object)
}

/** Adds a comment to the page, or updates it if it is already there. Returns whether it is new. */
export function addComment(object: Pick<Commented, 'comments'>, comment: Comment) {
  const comments = (object.comments ??= [])
  const shown = comments.find(({ id }) => Number(id) === Number(comment.id))
  if (shown) renewComment(shown, comment)
  else insertComment(comments, comment)
  ignoreOlderAnswers(object)
  noteJustChanged(object)
  return !shown
}
