import { computed, markRaw, watch } from 'vue'
import { User } from '@/core/user/user'
import { confirmReading } from '@/services/posts/confirmReading'
import type { Post } from '@/services/posts/records'
import type { FeedContent } from '@/components/posts/feed/feed'
import { getPostsSince, getWeekStart, groupByWeek, isBefore } from './weeks'

/** A feed that goes back one week at a time. */
export function useWeeks(feed: Pick<FeedContent, 'pages' | 'weekStart' | 'isOldestWeek'>) {
  const { pages } = feed
  const shown = computed(() => (feed.weekStart ? getPostsSince(pages.posts, feed.weekStart) : []))
  const weeks = computed(() => groupByWeek(shown.value))

  /** Returns whether older posts have come. */
  async function loadOlder() {
    const posts = await pages.loadMore({ insists: true })
    if (posts?.length === 0) feed.isOldestWeek = true
    return Boolean(posts?.length)
  }

  async function goToWeek(post: Post) {
    feed.weekStart = markRaw(getWeekStart(post))
    if (!isBefore(pages.posts.at(-1)!, feed.weekStart)) await loadOlder()
  }

  /** Loads page after page until one reaches further back. */
  async function goToPreviousWeek() {
    const findOlder = () => pages.posts.find((post) => isBefore(post, feed.weekStart!))
    while (!findOlder()) if (!(await loadOlder())) return
    await goToWeek(findOlder()!)
  }

  watch(
    () => !pages.isLoading && !feed.weekStart && pages.posts[0], // only then can it ask for more
    (newest) => newest && goToWeek(newest),
    { immediate: true },
  )
  watch(shown, tellReading, { immediate: true })
  return { weeks, goToPreviousWeek }
}

/** Listed posts count as read, except while somebody assists the reader. */
function tellReading(posts: Post[]) {
  if (!User.isSwitched()) posts.forEach(confirmReading)
}
