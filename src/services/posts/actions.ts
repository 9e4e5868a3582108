import { User } from '@/core/user/user'
import { act } from '@/services/actions'
import { getLastChange, hasReadAll } from './lastChange'
import { Posts, type SubscriptionType } from './posts'
import type { Post } from './records'

/** Only the author may comment on a locked post. */
export function toggleLock(post: Post) {
  const flip = () => {
    post.locked = !post.locked
  }
  return act(post, 'lock', {
    show() {
      flip()
      return flip
    },
    send: () => Posts.putPostLocked(post.id, post.locked!),
  })
}

function changeSubscription(post: Post, isSubscribed: boolean, send: () => Promise<unknown>) {
  return act(post, 'follow', {
    send,
    settle() {
      post.user_is_subscribed = isSubscribed
    },
  })
}

export const follow = (post: Post, type: SubscriptionType) =>
  changeSubscription(post, true, () => Posts.addPostUserSubscription(post, User.getUserObject()!, type))

export const unfollow = (post: Post) =>
  changeSubscription(post, false, () => Posts.removePostUserSubscription(post, User.getUserObject()!))

/** Stores that the reader has read the post as it is by now. A failure isn't shown. */
export async function confirmReading(post: Post) {
  if (hasReadAll(post)) return false
  const lastChange = getLastChange(post)
  return act(post, 'read', {
    send: () => Posts.postPostConsultationConfirmed(post.id),
    failed: null,
    isAside: true,
    settle(history) {
      post.post_consultation_history = { ...history, post: null }
      // Some servers keep the date of the first reading.
      if (history.confirmed && !hasReadAll(post)) post.post_consultation_history.confirmed_at = lastChange
    },
  })
}
