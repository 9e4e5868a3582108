import { refuseAs } from '@/core/refusals'
import { createTurn } from '@/core/turns'
import type { Seen } from '@/services/decisions'
import { Dispatcher, postTopics } from '@/services/notifications/topics'
import { Posts } from '@/services/posts/posts'
import type { Post } from '@/services/posts/records'
import { renewRecord } from '@/services/registry'

// What is written under a post that waits for review is for its author and the moderators. Once it is out, all its readers
// read it: whoever is writing must know.

const renewal = createTurn(() => Posts.filter((post) => Boolean(post.waiting_for_review)).forEach(renewRecord), {
  within: 0,
})
for (const topic of postTopics) Dispatcher.addListener(topic, () => renewal.ask())

/** Not every server tells when it is published, so the press asks once more before anything leaves. */
export function seeReview(post?: Post): Seen | undefined {
  if (!post?.waiting_for_review) return undefined
  return {
    seen: '',
    async check() {
      await renewRecord(post)
      if (!post.waiting_for_review) throw refuseAs('UI_COMMENT_NOW_PUBLIC')
      return false
    },
  }
}
