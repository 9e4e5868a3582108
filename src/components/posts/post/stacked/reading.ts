import { getCurrentInstance, nextTick, onBeforeUnmount, onMounted, watch } from 'vue'
import { Broadcast } from '@/core/dispatcher'
import { User } from '@/core/user/user'
import { confirmReading } from '@/services/posts/confirmReading'
import { Tree } from '@/services/workspaces/tree/tree'
import { tellVisits } from '@/services/workspaces/visits'
import type { Card } from '@/components/posts/post/card'
import { cardsInView } from '@/components/posts/post/cardsInView'

const cards = new WeakMap<Element, Card>()

// One for every card: nothing is measured while the reader scrolls.
const observer = new IntersectionObserver((entries) => {
  for (const { target, isIntersecting } of entries) {
    const card = cards.get(target)
    if (card && isIntersecting) cardsInView.add(card)
    else if (card) cardsInView.delete(card)
  }
  Broadcast.dispatch('posts:seen')
})

/** The reader passes by new posts: their workspaces count as visited. */
Broadcast.addListener('scroll:onscroll', () => {
  const seen = [...cardsInView].filter(({ post, may }) => !post.isMarkedAsRead && may('isNew')).map(({ post }) => post)
  for (const post of seen) post.isMarkedAsRead = true
  if (seen.length) tellVisits(seen.map(({ workspace }) => workspace.id))
})

/** Follows how far the reader comes with the post. Called while the card sets itself up. */
export function watchReading(card: Card) {
  const { proxy } = getCurrentInstance()!
  let element: HTMLElement | null = null

  onMounted(() => {
    if (!(proxy?.$el instanceof HTMLElement)) return
    element = proxy.$el
    cards.set(element, card)
    observer.observe(element)
  })
  onBeforeUnmount(() => {
    if (element) observer.unobserve(element)
    if (element) cards.delete(element) // the observer may still have something to tell
    cardsInView.delete(card)
  })

  // Whoever opens, folds or reports the post stays at it, also with the keyboard: the button that they pressed is gone.
  async function stay() {
    await nextTick()
    element?.setAttribute('tabindex', '-1')
    if (document.activeElement === document.body) element?.focus({ preventScroll: true })
  }
  watch(() => card.may('isReported'), stay)
  watch(
    () => card.state.forceDefaultView,
    async (isOpen) => {
      await stay()
      if (!isOpen) element?.scrollIntoView({ block: 'nearest' })
    },
  )

  if (User.hasRole('HAS_STACKED_VIEW') && Tree.isView('posts') && card.may('isSinglePost')) confirmReading(card.post)
}
