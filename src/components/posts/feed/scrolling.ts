import { nextTick, onBeforeUnmount, onMounted, onScopeDispose, watch, type ShallowRef } from 'vue'
import { Broadcast } from '@/core/dispatcher'
import { later } from '@/core/later'
import { router, Route, setParams } from '@/core/router/router'
import { User } from '@/core/user/user'
import { findFirst } from './postsNearView'
import type { FeedContent } from './feed'

export type List = Readonly<ShallowRef<HTMLElement | null>>

const distance = 100
export const getScroller = (list: HTMLElement | null) => list?.closest<HTMLElement>('.scrollable')
const getCards = (list: HTMLElement) => [...list.querySelectorAll<HTMLElement>('[data-post]')]
const idOf = (card: HTMLElement) => Number(card.dataset.post)

/** Loads the next page, and has the address tell how far one has come. */
export async function loadMore(feed: FeedContent, options?: { insists?: boolean }) {
  const { page } = feed.pages
  await feed.pages.loadMore(options)
  // On the way elsewhere, the address is no longer this feed's.
  if (feed.pages.page === page || !feed.isShown || router.globals.transition) return
  await setParams({ page: feed.pages.page }, { replace: true })
}

/** Once the list begins anew, so does the address: a reload would begin further down. */
export function useAddress(feed: FeedContent) {
  const isBehind = () => feed.isShown && feed.pages.page < Number(Route.params.page)
  const tell = () => void (isBehind() && setParams({ page: feed.pages.page }, { replace: true }))
  watch(isBehind, () => later(tell), { immediate: true }) // once the move that has led here is over
}

/** The next page comes as one gets near the end of the list, also when a page was too short to reach it. */
export function useEndlessList(feed: FeedContent, list: List) {
  const isNearEnd = () => {
    const scroller = getScroller(list.value)
    return scroller && scroller.scrollTop + scroller.clientHeight >= scroller.scrollHeight - distance
  }
  const look = async () => {
    await nextTick()
    if (isNearEnd()) loadMore(feed)
  }
  // Cards are seldom as high as they were taken for before they were drawn.
  const observer = new ResizeObserver(look)
  onMounted(() => observer.observe(list.value!))
  onBeforeUnmount(() => observer.disconnect())
  watch(() => feed.pages.isLoading, look)
  onScopeDispose(Broadcast.addListener('scroll:load-more-posts', () => loadMore(feed)))
}

/** Some platforms fill a short list of new posts with older ones. The address doesn't change with it. */
export function useOlderPosts({ pages }: FeedContent) {
  if (!User.hasRole('HAS_AUTOLOAD_OLD_POSTS_STACKED_VIEW')) return
  watch(
    () => pages.isLoaded && !pages.isLoading && pages.page === 1 && !pages.hasFailed && pages.posts.length < 20,
    (isShort) => isShort && pages.loadMore({ insists: true }),
    { immediate: true },
  )
}

/** Whether the browser hasn't laid out the card around it yet. The first Safari that does so can also tell. */
const isPassedOver = (element: Element) => element.checkVisibility?.({ contentVisibilityAuto: true }) === false

/** What one reads first below a line. Cards that aren't drawn or laid out yet stand at a guessed height. */
function findSteady(elements: Iterable<Element>, line: number): Element | undefined {
  for (const element of elements) {
    const { top, bottom, height } = element.getBoundingClientRect()
    if (!height || bottom <= line || element.matches('.is-waiting') || isPassedOver(element)) continue
    const found = top >= line || !element.children.length ? element : findSteady(element.children, line)
    if (found) return found
  }
}

/**
 * Cards above take their true height as they are drawn, and Safari leaves it to the page that what one reads stays in
 * its place. Call the returned function whenever the list may have moved, with the rows in view.
 */
export function useSteadyView(list: List) {
  if (CSS.supports('overflow-anchor', 'auto')) return () => {}
  let held: Element | undefined
  let top = 0
  return (getRows: () => Element[]) => {
    const scroller = getScroller(list.value)
    if (!scroller) return
    const getTop = (element: Element) => element.getBoundingClientRect().top + scroller.scrollTop
    const moved = held?.isConnected && scroller.scrollTop > 0 ? getTop(held) - top : 0
    if (Math.abs(moved) >= 1) scroller.scrollBy({ top: moved, behavior: 'instant' })
    held = findSteady(getRows(), scroller.getBoundingClientRect().top)
    if (held) top = getTop(held)
  }
}

/** Whoever comes back finds the list where it was. */
export function usePosition(feed: FeedContent, list: List) {
  function note() {
    const scroller = getScroller(list.value)
    if (!scroller) return
    // Cards change a little while one is away: the one being read stays where it was.
    const line = scroller.getBoundingClientRect().top + scroller.clientHeight / 3
    const cards = getCards(list.value!)
    const read = cards.at(findFirst(cards, line))
    // Whoever has begun a comment there, or stands there with the keyboard, reads as well. Where no button tells of what is
    // new, only whoever is writing does.
    const reading = feed.isWeekly ? '.is-open :focus-visible' : '.comment-editor.is-open, :focus-visible'
    const isRead = scroller.scrollTop > 0 || list.value!.querySelector(reading)
    feed.position = read && isRead ? { postId: idOf(read), offset: read.getBoundingClientRect().top } : null
  }

  onMounted(() => {
    feed.notePosition = note
    const scroller = getScroller(list.value)
    const { position } = feed
    if (!scroller || !position) return
    const card = getCards(list.value!).find((each) => idOf(each) === position.postId)
    if (card) scroller.scrollTop += card.getBoundingClientRect().top - position.offset
  })

  onBeforeUnmount(() => {
    note()
    feed.notePosition = null
  })
}
