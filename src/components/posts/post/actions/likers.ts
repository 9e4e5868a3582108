/*
 * Both open the same panel, fed either with a post's likes or with its reactions, which are
 * requested before the panel is created.
 */
import { ask } from '@/core/alert/questions'
import { UsersLike } from '@/components/posts/usersLike/usersLike'
import { Like } from '@/services/reactions/likeRequests'
import { PostReaction } from '@/services/reactions/reactionRequests'
import type { Post } from '@/services/posts/records'

export const showLikers = ({ id }: Post) => ask(UsersLike.createPanel({ likesResolver: Like.getLikesByPost(id) }))

export const showReactors = ({ id }: Post) =>
  ask(UsersLike.createPanel({ reactionsResolver: PostReaction.getReactionsByPost(id) }))
