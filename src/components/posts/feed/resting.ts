import { onBeforeUnmount, onMounted, shallowReactive, watch } from 'vue'
import { createCard } from '@/components/posts/post/card'
import { followPosts } from '@/components/posts/post/live'
import { getPlainText } from '@/components/posts/post/plainText'
import { whenIdle } from '@/core/later'
import type { FeedItem } from '@/services/posts/records'
import { findAround } from './around'
import type { FeedContent } from './feed'
import { getScroller, type List } from './scrolling'

/** The posts that are drawn, and whether that was before they came into view. */
export type Drawn = Map<number, boolean>

/** In screens: how near a card is drawn, and how far away it goes. */
const [near, far] = [1.5, 2.5]

/**
 * Draws the cards near the view, so that memory and work follow what is on the screen. Every other post rests: the page
 * keeps its height and its text, which the browser's search finds, and its record is packed. What the reader has begun
 * in a card stays as it is, however far they scroll. Answers which posts are drawn.
 */
export function useResting(feed: FeedContent, list: List) {
  const { pages, heights, position } = feed
  const drawn: Drawn = shallowReactive(new Map())
  const findCard = (id: number) => list.value?.querySelector<HTMLElement>(`[data-post="${id}"]`)
  const hasFocus = (id: number) => findCard(id)?.contains(document.activeElement)
  const findPost = (id: number) => pages.posts.find((post) => post.id === id)

  function look(distance: number) {
    const scroller = getScroller(list.value)
    return scroller?.clientHeight ? findAround(list.value!, scroller, distance) : null // not while it is hidden
  }

  /** What is in view is drawn at once, the rest when there is time. */
  function follow() {
    look(0)?.forEach(({ id }) => drawn.has(id) || drawn.set(id, false))
    prepare()
  }

  let isPreparing = false
  /** The list may begin with posts that were put away before: their texts are still to be written. */
  let hasTexts = false
  /** Draws what is near, one card at a time, and lets go of what is far. */
  async function prepare() {
    if (isPreparing) return
    isPreparing = true
    await whenIdle()
    isPreparing = false
    const around = look(far)
    if (!around) return
    const next = around.find(({ id, distance }) => distance < near && !drawn.has(id))
    if (next) {
      drawn.set(next.id, true)
      return prepare()
    }
    const gone = new Set(drawn.keys())
    for (const { id } of around) gone.delete(id)
    for (const id of gone) if (!findPost(id)?.isTouched && !hasFocus(id)) rest(id)
    for (const post of pages.posts) if (!drawn.has(post.id) && !(hasTexts && post.isAway)) post.putAway(writeText)
    hasTexts = true
  }

  function rest(id: number) {
    noteHeight(id)
    drawn.delete(id)
  }

  function noteHeight(id: number) {
    const height = findCard(id)?.getBoundingClientRect().height
    if (height) heights.set(id, height)
  }

  function writeText({ post, tags_id: tagIds }: FeedItem) {
    const card = findCard(post.id)
    const { tags, sharedTags } = feed
    // By hand: the page holds the text, and no script does.
    if (card && !drawn.has(post.id)) card.textContent = getPlainText(createCard({ post, tagIds, tags, sharedTags }))
  }

  function touch({ target }: Event) {
    const card = (target as Element).closest<HTMLElement>('[data-post]')
    const post = card && findPost(Number(card.dataset.post))
    if (post) post.isTouched = true
  }

  let frame = 0
  const followSoon = () => {
    cancelAnimationFrame(frame)
    frame = requestAnimationFrame(follow)
  }

  // The first card is on the screen before any other is drawn.
  watch(
    () => pages.posts,
    (posts) => {
      if (posts.some(({ id }) => drawn.has(id))) return followSoon()
      const first = posts.find(({ id }) => id === position?.postId) ?? posts[0]
      if (first) drawn.set(first.id, false)
    },
    { immediate: true },
  )

  const observer = new ResizeObserver(followSoon)
  onMounted(() => {
    const scroller = getScroller(list.value)
    if (!scroller) return
    for (const element of [list.value!, scroller]) observer.observe(element)
    scroller.addEventListener('scroll', followSoon, { passive: true })
    for (const type of ['click', 'input']) list.value!.addEventListener(type, touch)
  })
  onBeforeUnmount(() => {
    getScroller(list.value)?.removeEventListener('scroll', followSoon)
    observer.disconnect()
    cancelAnimationFrame(frame)
    for (const id of drawn.keys()) noteHeight(id)
  })

  followPosts((subject, id) =>
    pages.posts
      .filter((post) => !drawn.has(post.id) && post.isAbout(subject, id))
      .map((listed) => ({
        get post() {
          const { post } = listed.item
          listed.putAway(writeText) // once it has changed
          return post
        },
      })),
  )
  return drawn
}
