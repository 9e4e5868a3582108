import { quietly } from '@/core/http'
import { firstScreen } from '@/core/firstScreen'
import { wait } from '@/core/later'
import { loadPart } from '@/core/parts'
import { Posts } from '@/services/posts/posts'
import { LastLook } from '@/components/posts/lastLook'
import type { FeedContent } from './feed'

/** Comes with the post, so that nothing moves when it shows. */
export const suggestionPart = () => import('./SuggestedPost.vue')

const lastLook = new LastLook('hasSuggestedPost')

async function ask() {
  const [post = null] = await quietly(Posts.getSuggestedPost())
  lastLook.note(post !== null)
  if (post) await loadPart(suggestionPart)
  return post
}

/**
 * A post that the reader may accept for one of their workspaces. Nobody waits for one unless there was one the last time:
 * it shows at once above an empty feed, else from the next feed on.
 */
export async function findSuggestedPost(feed: FeedContent) {
  // Whoever follows a notice to a post wants to see that one.
  if (feed.params.post || feed.isPaused || feed.isWeekly || feed.isReview || feed.isScheduled) return
  if (lastLook.hadSome) feed.suggestedPost = (await Promise.race([ask().catch(() => null), wait(300)])) ?? null
  else firstScreen.then(() => askLater(feed)).catch(() => {})
}

async function askLater(feed: FeedContent) {
  const post = await ask()
  if (feed.pages.isLoaded && !feed.pages.posts.length) feed.suggestedPost = post
}
