/*
 * Watches how far an element has been scrolled and asks for more content near its end. Scroll
 * events only plan a look, which checks the route and then the position. The undo is kept for each
 * element from mounting until it is unmounted.
 */
import type { ObjectDirective } from 'vue'
import { Broadcast } from '@/core/dispatcher'
import { later } from '@/core/later'
import { isWithin } from '@/core/router/router'
import { User } from '@/core/user/user'

const endlessStates = [
  'auth.posts.**',
  'auth.tables.**',
  'auth.alt-search.**',
  'auth.search.posts.**',
  'auth.campaigns.feed.**',
]
const pause = 50
const distance = 100

function hasUnreadPosts() {
  const { own_unread_posts, unread_posts } = User.getUserObject() ?? {}
  return Boolean(own_unread_posts?.length || unread_posts?.length)
}

/**
 * Mounting and unmounting share no scope, so the undo is found by element. Weak keys let removed
 * elements go.
 */
const stops = new WeakMap<HTMLElement, () => void>()

/**
 * Endless scrolling of an element. Near its end it runs the given function, or broadcasts "scroll:load-more-posts".
 * While scrolling it broadcasts "scroll:onscroll", by which unread posts are marked as read.
 */
export const vWhenScrolled: ObjectDirective<HTMLElement, (() => void) | undefined> = {
  // The function is read once, at mounting: one that is bound later is not taken up.
  mounted(element, { value: loadMore = () => Broadcast.dispatch('scroll:load-more-posts') }) {
    let cancel: (() => void) | null = null

    function look() {
      // Cleared first, or the next scroll event would find a look still planned and never plan
      // another.
      cancel = null
      if (!isWithin(...endlessStates)) return
      if (hasUnreadPosts()) Broadcast.dispatch('scroll:onscroll')
      const { scrollTop, clientHeight, scrollHeight } = element
      // With a height of 2000 and 600 in sight, this holds from a scrollTop of 1300. Positions may
      // be fractions, hence the rounding up.
      if (Math.ceil(scrollTop) + Math.ceil(clientHeight) >= scrollHeight - distance) loadMore()
    }

    // Events during the pause add nothing, as the look reads the position when it runs.
    const onScroll = () => (cancel ??= later(look, pause))
    element.addEventListener('scroll', onScroll, { passive: true })
    stops.set(element, () => {
      // A look that is still planned must not run for an element that is gone.
      cancel?.()
      element.removeEventListener('scroll', onScroll)
    })
  },
  beforeUnmount: (element) => stops.get(element)?.(),
}
