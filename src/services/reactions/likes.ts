import { User } from '@/core/user/user'
import { addPerson, removePerson } from '@/services/actions'
import { likeShape, type UserLike } from './records'

/** A post, comment, article or campaign. */
export interface Likeable {
  id: number
  type?: string
  likes?: UserLike[]
  alreadyLiked?: number | null
}

/** Adds a like of the reader or, after a live event, of somebody else. */
export function addLike(item: Likeable, sent: UserLike) {
  const like = likeShape.read(sent)
  if (!like) return
  addPerson((item.likes ??= []), like)
  if (User.isMe(like.user.id)) item.alreadyLiked = like.id
}

export function removeLike(item: Likeable, userId: number) {
  removePerson((item.likes ??= []), userId)
  if (User.isMe(userId)) item.alreadyLiked = null
}
