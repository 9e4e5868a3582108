/*
 * Listens for likes that are added to or taken from one comment and applies them to that same
 * object. Both socket events go through `follow`, which loads the code for likes only when there
 * is something to change. Call `listenToLikes` synchronously within a component's setup or another
 * effect scope, as the subscriptions end with that scope.
 */
import { onScopeDispose } from 'vue'
import { id, reading, shape } from '@/core/answerShapes'
import { loadPart } from '@/core/parts'
import { Sockets } from '@/core/sockets'
import { User } from '@/core/user/user'
import type { Comment } from '@/services/posts/comments/records'
import { likeShape, type UserLike } from '@/services/reactions/records'
import { Posts } from '@/services/posts/posts'

const addedShape = shape<{ comment: { id: number }; like: UserLike }>({ comment: shape({ id }), like: likeShape })

const loadLikes = () => import('@/services/reactions/likes')
type Likes = Awaited<ReturnType<typeof loadLikes>>

/** Keeps the likes of a comment up to date. What the reader does themselves shows with the server's answer. */
export function listenToLikes(comment: Comment) {
  async function follow(id: number, userId: number, change: (likes: Likes) => void) {
    // Comes before the check, so the reader's own likes empty the cache too, though they leave
    // `comment` untouched here.
    Posts.resetCache()
    if (id === comment.id && !User.isMe(userId)) change(await loadPart(loadLikes))
  }
  const stops = [
    Sockets.on(
      `add_comment_like_${comment.id}`,
      reading(addedShape, ({ comment: { id }, like }) =>
        follow(id, like.user.id, ({ addLike }) => addLike(comment, like)),
      ),
    ),
    Sockets.on(`delete_comment_like_${comment.id}`, (event: { comment: { id: number }; dislike_user_id: number }) =>
      follow(event.comment.id, event.dislike_user_id, ({ removeLike }) => removeLike(comment, event.dislike_user_id)),
    ),
  ]
  onScopeDispose(() => stops.forEach((stop) => stop()))
}
