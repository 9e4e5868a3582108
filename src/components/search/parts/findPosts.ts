import type { Transition } from '@uirouter/core'
import { reactive } from 'vue'
import { openFeed, type FeedContent } from '@/components/posts/feed/feed'
import { findLeftFeed } from '@/components/posts/feed/feedHistory'
import { wait } from '@/core/later'
import type { Params } from '@/core/router/router'
import type { FoundPosts } from '@/services/search/records'

/** Posts that a search has found, page by page, with what the screen shows beside them. */
export interface Found<Beside = unknown> {
  feed: FeedContent
  /** All of them, not only those that have come. */
  count: { total: number }
  beside: Beside
}

const known = new WeakMap<FeedContent, Found>()

/**
 * What a search shows: on the way back as it was left, else a new one. Posts that come at once show at once, without
 * placeholders before them.
 */
export async function findPosts<Beside>(
  transition: Transition,
  params: Params,
  load: (params: Params) => Promise<FoundPosts>,
  loadBeside: () => Beside,
): Promise<Found<Beside>> {
  const kept = await findLeftFeed(transition)
  const before = kept && known.get(kept)
  if (before) return before as Found<Beside>

  let pages = 0
  const count = reactive({ total: 0 })
  const posts = async (wanted: Params) => {
    const answer = await load(wanted)
    pages = Number(answer.paging?.nb_pages) || 0
    count.total = Number(answer.postsCount ?? answer.paging?.total) || 0
    return answer.posts
  }
  const feed = openFeed(transition.to().name!, params, { posts, hasNext: (page) => page < pages })
  const found = { feed, count, beside: loadBeside() }
  known.set(feed, found)
  await Promise.race([feed.opening, wait(20)])
  return found
}
