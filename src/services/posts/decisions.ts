import { refuseAs } from '@/core/refusals'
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
