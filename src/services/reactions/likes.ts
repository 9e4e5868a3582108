import { isGone } from '@/core/refusals'
import { User } from '@/core/user/user'
import { act, addOnce, withdraw } from '@/services/actions'
import { renewRecord } from '@/services/registry'
import { Like } from './likeRequests'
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

/**
 * Likes something, or removes the like. The count changes after the server's answer; `isActing(item, 'like')` is true
 * until then. `leave` runs when the item turns out to be gone, unless its registry drops it by itself.
 */
export function toggleLike(item: Likeable, add = () => Like.add(item), leave?: () => void) {
  const { id } = User.getUserObject()!
  const { alreadyLiked } = item
  return act<UserLike | null>(item, 'like', {
    send: async () => (alreadyLiked ? withdraw(Like.delete(alreadyLiked)) : addOnce(add())),
    settle(like) {
      if (alreadyLiked) removeLike(item, id)
      else addLike(item, { id: like?.id ?? 0, user: like?.user ?? { id } })
      // Taking it back needs its id, which some servers don't tell.
      if (!alreadyLiked && !like?.id) void renewRecord(item)
    },
    refused: (failure) => isGone(failure) && leave?.(),
  })
}

export const toggleCommentLike = (comment: Likeable, leave: () => void) =>
  toggleLike(comment, () => Like.addCommentLike(comment), leave)

interface Entry {
  user: { id: number }
}

/** Removes a person from a list of likes or reactions. Returns whether they were in it. */
export function removePerson(entries: Entry[], userId: number) {
  const count = entries.length
  for (let index = count - 1; index >= 0; index--)
    if (Number(entries[index].user.id) === Number(userId)) entries.splice(index, 1)
  return entries.length < count
}

/** Adds a person to a list, or replaces their entry. Returns whether they are new in it. */
export function addPerson<Kind extends Entry>(entries: Kind[], entry: Kind) {
  const isNew = !removePerson(entries, entry.user.id)
  entries.push(entry)
  return isNew
}
