import type { ErrorBody } from '@/core/http'
import { getFailureWords, getSentWords, refuseAs } from '@/core/refusals'
import { User } from '@/core/user/user'
import { see } from '@/services/decisions'
import { Posts } from './posts'
import type { Post } from './records'
import { getWritten } from './writtenText'

/** A post as somebody has read it who decides about it. Call it before any question. */
export function seePost(post: Post) {
  const wasWaiting = post.waiting_for_review
  return see(post, getWritten, {
    async load() {
      const now = await Posts.readPost(post.id)
      if (wasWaiting && !now.waiting_for_review) throw refuseAs('REFUSED_ACCEPTED')
      return now
    },
  })
}

/** Why a post is still there: only whoever is refused another's may read that it isn't theirs. */
export const toRemovalFailure =
  ({ user }: Post) =>
  (failure: ErrorBody) =>
    failure.status === 403 && !User.isMe(user.id)
      ? (getSentWords(failure) ?? 'POST_DELETE_FAIL')
      : getFailureWords(failure)
