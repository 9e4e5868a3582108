import { effectScope, getCurrentInstance, onBeforeUnmount, onMounted, shallowRef, watch, type Ref } from 'vue'
import { listenToLikes } from '@/components/comments/live'
import { striptags } from '@/filters/text'
import { getVisibleAnswers } from '@/services/posts/permissions'
import type { Card } from './card'

type Follow = (isNear: boolean, height: number) => void

const followers = new WeakMap<Element, Follow>()
/** What the reader has begun in a card stays as it is, however far they scroll. */
const touched = new WeakSet<Element>()
const observers = new WeakMap<Element, IntersectionObserver>()

/** One for each area that scrolls; cards are near from one and a half screens away. */
function getObserver(scroller: Element) {
  let observer = observers.get(scroller)
  if (!observer) {
    const options = { root: scroller, rootMargin: '150% 0px' }
    observer = new IntersectionObserver((entries) => {
      for (const { target, isIntersecting, boundingClientRect } of entries)
        followers.get(target)?.(isIntersecting || touched.has(target), boundingClientRect.height)
    }, options)
    observers.set(scroller, observer)
    for (const type of ['click', 'focusin'])
      scroller.addEventListener(type, ({ target }) => {
        const card = (target as Element).closest('.post')
        if (card) touched.add(card)
      })
  }
  return observer
}

/**
 * A card of a long list holds its text alone while it is far from the view, so that memory and work follow what is on
 * the screen. Searching in the page still finds it, and it keeps its height. Called while the card sets itself up.
 */
export function useRest(card: Card) {
  const { place, height } = card.props
  const isResting = shallowRef(place === 'far')
  /** Known once the card has its place. */
  const isFar = shallowRef(false)
  const lastHeight = shallowRef(height)
  if (place) followView(isResting, isFar, lastHeight)
  return { isResting, restingText: place && keepComments(card, isFar), lastHeight }
}

function followView(isResting: Ref<boolean>, isFar: Ref<boolean>, lastHeight: Ref<number | undefined>) {
  const { proxy } = getCurrentInstance()!
  let stop = () => {}
  onMounted(() => {
    const element = proxy!.$el
    const scroller = element instanceof HTMLElement && element.closest('.scrollable')
    if (!scroller) return (isResting.value = false)
    followers.set(element, (isNear, height) => {
      if (!isNear && !isResting.value) lastHeight.value = height
      isResting.value = isFar.value = !isNear
    })
    const observer = getObserver(scroller)
    observer.observe(element)
    stop = () => observer.unobserve(element)
  })
  onBeforeUnmount(() => stop())
}

/** The text follows the comments, and their likes are kept up to date, which they do themselves while they are drawn. */
function keepComments(card: Card, isFar: Ref<boolean>) {
  const text = shallowRef('')
  watch([isFar, () => isFar.value && card.post.comments.length], ([isNeeded], _before, onCleanup) => {
    // Written down here rather than computed: what each of hundreds of texts depends on would fill the memory.
    text.value = isNeeded ? getPlainText(card) : ''
    const scope = effectScope(true)
    if (isNeeded) scope.run(() => card.post.comments.forEach(listenToLikes))
    onCleanup(() => scope.stop())
  })
  return text
}

/** What somebody may search the page for: no more than the drawn card would show. */
export function getPlainText({ post, state, context, may }: Card) {
  const { user, workspace, content, event, attachments, comments, workspace_form_input_values } = post
  if (state.hideAll || may('isReported') || may('isUserReported')) return workspace.name
  const answers = getVisibleAnswers(workspace_form_input_values, post, context)
  const names = [user.full_name, workspace.name, event?.title, ...attachments.map(({ name }) => name)]
  const texts = [content, ...answers.map(({ text }) => text), ...comments.map((comment) => comment.content)]
  return [...names, ...texts.map(striptags)].filter(Boolean).join('\n')
}
