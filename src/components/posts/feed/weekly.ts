import { computed, markRaw, watch } from 'vue'
import { User } from '@/core/user/user'
import { confirmReading } from '@/services/posts/actions'
import type { FeedItem } from '@/services/posts/records'
import type { FeedContent } from './feed'
import { getPostsSince, getWeekStart, groupByWeek, isBefore } from './weeks'

/** A feed that goes back one week at a time. */
export function useWeeks(feed: Pick<FeedContent, 'pages' | 'weekStart' | 'isOldestWeek'>) {
  const { pages } = feed
  const items = computed(() => pages.posts.map(({ item }) => item))
  const shown = computed(() => (feed.weekStart ? getPostsSince(items.value, feed.weekStart) : []))
  const weeks = computed(() => groupByWeek(shown.value))

  /** Answers whether older posts have come. */
  async function loadOlder() {
    const items = await pages.loadMore({ insists: true })
    if (items?.length === 0) feed.isOldestWeek = true
    return Boolean(items?.length)
  }

  async function goToWeek(item: FeedItem) {
    feed.weekStart = markRaw(getWeekStart(item))
    if (!isBefore(items.value.at(-1)!, feed.weekStart)) await loadOlder()
  }

  /** Loads page after page until one reaches further back. */
  async function goToPreviousWeek() {
    const findOlder = () => items.value.find((item) => isBefore(item, feed.weekStart!))
    while (!findOlder()) if (!(await loadOlder())) return
    await goToWeek(findOlder()!)
  }

  watch(
    () => items.value[0],
    (newest) => newest && !feed.weekStart && goToWeek(newest),
    { immediate: true },
  )
  watch(shown, tellReading, { immediate: true })
  return { weeks, goToPreviousWeek }
}

/** What is listed counts as read, except by somebody who assists the reader. What fails is told again later. */
function tellReading(items: FeedItem[]) {
  if (!User.isSwitched()) for (const { post } of items) confirmReading(post)
}
