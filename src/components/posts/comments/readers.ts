import { refuseAs } from '@/core/refusals'
import { stagger } from '@/core/stagger'
import { askThere } from '@/services/askThere'
import type { Seen } from '@/services/decisions'
import { Dispatcher, postTopics } from '@/services/notifications/topics'
import { Posts } from '@/services/posts/posts'
import type { Post } from '@/services/posts/records'
import { renewRecord } from '@/services/registry'
import { holdsDraft } from './target'
import { findNewReaders, toReaders } from './readersOf'

// People write differently to a moderator, to some colleagues and to everybody. A post may come out, move or be sent to
// others meanwhile: whoever is writing under it must know.

const renewal = stagger(
  () => Posts.filter((post) => Boolean(post.waiting_for_review) || holdsDraft({ postItem: post })).forEach(renewRecord),
  { within: 0 },
)
for (const topic of postTopics) Dispatcher.addListener(topic, () => renewal.ask())

/** Not every server tells of it, so what is written to a few leaves only once it has asked. */
export function seeReaders(post?: Post): Seen | undefined {
  const known = post && toReaders(post)
  if (!known || !(known.isReview || known.targetIds || known.isForFew)) return undefined
  return {
    seen: '',
    async check() {
      const words = findNewReaders(known, await askThere(() => Posts.readPost(post.id)))
      if (words) throw refuseAs(words)
      return false
    },
  }
}
