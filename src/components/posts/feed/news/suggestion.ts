import { definePart } from '@/components/ui/definePart'
import { quietly } from '@/core/http'
import { firstScreen } from '@/core/firstScreen'
import { wait } from '@/core/later'
import { loadPart } from '@/core/parts'
import { Posts } from '@/services/posts/posts'
import { LastLook } from '@/components/posts/lastLook'
import type { FeedContent } from '@/components/posts/feed/feed'

/** Loaded together with the suggested post, so that nothing moves when it shows. */
const suggestionPart = () => import('./SuggestedPost.vue')
/** One for all lists: on the way back, it is there at once, and the list ends where it was. */
export const SuggestedPost = definePart(suggestionPart)

const lastLook = new LastLook('hasSuggestedPost')

async function ask() {
  const [post = null] = await quietly(Posts.getSuggestedPost())
  lastLook.note(post !== null)
  if (post) await loadPart(suggestionPart)
  return post
}

/**
 * A post that the reader may accept for one of their workspaces. The feed waits a moment for it when there was one the
 * last time, so that nothing moves; one that comes later shows further down.
 */
export async function findSuggestedPost(feed: FeedContent) {
  // Not for people who have followed a notification to a certain post.
  if (feed.params.post || feed.isPaused || feed.isWeekly || feed.isReview || feed.isScheduled) return
  const show = async () => (feed.suggestedPost = await ask())
  if (lastLook.hadSome) await Promise.race([show().catch(() => {}), wait(300)])
  else firstScreen.then(show).catch(() => {})
}
