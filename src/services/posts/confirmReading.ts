import { act } from '@/services/actions'
import { getLastChange, hasReadAll } from './lastChange'
import { Posts } from './posts'
import type { Post } from './records'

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
