import { User } from '@/core/user/user'
import { act } from '@/services/actions'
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
