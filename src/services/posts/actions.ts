/*
 * Changes a post's lock and its subscription through `choose`, which is given the old state, the
 * wanted one, how to show it and how to send it. Showing writes straight to the post passed in, so
 * callers must hand over the object they display.
 */
import { announce } from '@/core/alert/announce'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { orStored } from '@/services/actions'
import { choose } from '@/services/choices'
import { readStored } from '@/services/registry'
import { Posts, type SubscriptionType } from './posts'
import type { Post } from './records'

/** Only the author may comment on a locked post. */
export const toggleLock = (post: Post) =>
  choose(post, 'lock', {
    from: Boolean(post.locked),
    to: !post.locked,
    show: (isLocked) => (post.locked = isLocked),
    // The second callback reads the stored post and tells whether it already has the wanted state.
    send: (isLocked) =>
      orStored(
        Posts.putPostLocked(post.id, isLocked),
        async () => (await readStored(post)) && Boolean(post.locked) === isLocked,
      ),
    settle: (_answer, isLocked) => announce(t(isLocked ? 'UI_COMMENTS_NOW_LOCKED' : 'UI_COMMENTS_NOW_UNLOCKED')),
  })

/** Of what a post is followed for so far, nobody tells more than that it is. */
const changeSubscription = (post: Post, type: SubscriptionType | null) =>
  choose<SubscriptionType | true | null, unknown>(post, 'follow', {
    from: post.user_is_subscribed || null,
    to: type,
    show: (followed) => (post.user_is_subscribed = Boolean(followed)),
    send: () =>
      orStored<unknown>(
        type
          ? Posts.addPostUserSubscription(post, User.getUserObject()!, type)
          : Posts.removePostUserSubscription(post, User.getUserObject()!),
        async () => (await readStored(post)) && Boolean(post.user_is_subscribed) === Boolean(type),
      ),
  })

export const follow = (post: Post, type: SubscriptionType) => changeSubscription(post, type)
export const unfollow = (post: Post) => changeSubscription(post, null)
