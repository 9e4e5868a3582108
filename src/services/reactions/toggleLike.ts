import { isGone } from '@/core/refusals'
import { User } from '@/core/user/user'
import { act, addOnce, withdraw } from '@/services/actions'
import { renewRecord } from '@/services/registry'
import { Like } from './likeRequests'
import { addLike, removeLike, type Likeable } from './likes'
import type { UserLike } from './records'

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
