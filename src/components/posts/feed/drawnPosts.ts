import { onBeforeUnmount, onMounted, onScopeDispose, shallowReactive, toRaw, watch } from 'vue'
import { createCard } from '@/components/posts/post/card'
import { getPlainText } from '@/components/posts/post/body/plainText'
import { Broadcast } from '@/core/dispatcher'
import { whenIdle } from '@/core/later'
import type { Post } from '@/services/posts/records'
import { findAround } from './postsNearView'
import type { FeedContent } from './feed'
import { getScroller, useSteadyView, type List } from './scrolling'

/** The posts that are drawn, and whether that was before they came into view. */
export type Drawn = Map<number, boolean>

/** In screens: how near a card is drawn, and how far away it goes. */
const [near, far] = [1.5, 2.5]

/**
 * Draws the cards near the view, so that memory and work follow what is on the screen. Of every other post the page
 * keeps its height and its text, which the browser's search finds. What the reader has begun in a card stays as it is,
 * however far they scroll. Returns which posts are drawn.
 */
export function useDrawnPosts(feed: FeedContent, list: List) {
  const { pages, heights, position } = feed
  const drawn: Drawn = shallowReactive(new Map())
  const findCard = (id: number) => list.value?.querySelector<HTMLElement>(`[data-post="${id}"]`)
  const hasFocus = (id: number) => findCard(id)?.contains(document.activeElement)
  /** Cards in which the reader has done something. */
  const touched = new Set<number>()
  /** Posts whose text stands in the page. */
  const written = new Set<number>()

  function look(distance: number) {
    const scroller = getScroller(list.value)
    return scroller?.clientHeight ? findAround(list.value!, scroller, distance) : null // a hidden list has no height
  }

  const keepView = useSteadyView(list)
  const keepPlace = () => keepView(() => look(0)?.map(({ row }) => row) ?? [])

  /** What is in view is drawn at once, the rest when there is time. */
  function follow() {
    keepPlace()
    look(0)?.forEach(({ id }) => drawn.has(id) || drawn.set(id, false))
    prepare()
  }

  let isPreparing = false
  /** Draws what is near, one card at a time, and lets go of what is far. */
  async function prepare() {
    if (isPreparing) return
    isPreparing = true
    await whenIdle(1000)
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
    for (const id of gone) if (!touched.has(id) && !hasFocus(id)) rest(id)
    writeTexts()
  }

  function rest(id: number) {
    noteHeight(id)
    drawn.delete(id)
    written.delete(id)
  }

  function noteHeight(id: number) {
    const height = findCard(id)?.getBoundingClientRect().height
    if (height) heights.set(id, height)
  }

  let isWriting = false
  /** Never so long at once that somebody who scrolls on would notice. */
  async function writeTexts() {
    if (isWriting) return
    isWriting = true
    const getNext = () => pages.posts.filter(({ id }) => !drawn.has(id) && !written.has(id))
    for (let posts = getNext(); posts.length && list.value; posts = getNext()) {
      const end = performance.now() + Math.min(10, (await whenIdle()) / 2)
      for (const post of posts) {
        writeText(post)
        if (performance.now() > end) break
      }
    }
    isWriting = false
  }

  /** By hand: the page holds the text, and no script does. */
  function writeText(post: Post) {
    written.add(post.id)
    const card = findCard(post.id)
    if (card && !drawn.has(post.id)) card.textContent = getPlainText(createCard({ post: toRaw(post) }))
  }
  const stop = Broadcast.addListener('posts:changed', ({ id }) => written.delete(id) && writeTexts())
  onScopeDispose(stop)

  function touch({ target }: Event) {
    const card = (target as Element).closest<HTMLElement>('[data-post]')
    if (card) touched.add(Number(card.dataset.post))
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

  const observer = new ResizeObserver(() => {
    keepPlace()
    followSoon()
  })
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

  return drawn
}
