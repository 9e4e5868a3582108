import { h, type Component } from 'vue'
import { afterFirstScreen } from '@/core/page/release'
import { definePart } from '@/components/ui/definePart'
import { firstScreen } from '@/core/firstScreen'
import { hasGivenFeedback } from '@/services/posts/givenFeedback'
import { useCard, type Card } from './card'

/** What stands below doesn't move when the part comes. */
const toPlaceholder = (getHeight: (card: Card) => string): Component => ({
  setup() {
    const card = useCard()
    return () => h('div', { class: 'placeholder', style: { height: getHeight(card) } })
  },
})

const loadSecond = <Part extends Component>(
  load: () => Promise<{ default: Part }>,
  getHeight?: (card: Card) => string,
) => definePart(() => firstScreen.then(load), { placeholder: getHeight && toPlaceholder(getHeight) })

/** The height depends on what is shown: a button, a rating with its question, or a line of thanks. */
function getFeedbackHeight({ post }: Card) {
  const [action, rating] = [post.has_feedback_action, post.has_feedback_rating]
  if (hasGivenFeedback(post) || !(action && rating))
    return `calc(2 * var(--space-3) + var(--control-height) + ${rating ? '1.5em' : '0px'})`
  return 'calc(3 * var(--space-3) + 2 * var(--control-height) + 1.5em)'
}

/** The live channel opens after the first screen, too. */
export const afterwards = afterFirstScreen(() => import('./afterwards'))

/** The feeds in which every card is condensed load it with their screen. */
export const loadStacked = () => import('./stacked/PostStacked.vue')
export const PostStacked = definePart(loadStacked, { placeholder: toPlaceholder(() => '130px') })

/** Parts of the card that few posts have. They load when the first one shows. */
export const PostArticle = loadSecond(() => import('./PostArticle.vue'))
export const PostFeedback = loadSecond(() => import('./feedback/PostFeedback.vue'), getFeedbackHeight)
export const PostPreview = loadSecond(() => import('./body/PostPreview.vue'))
export const PostReported = loadSecond(() => import('./actions/PostReported.vue'))
export const PostSummary = loadSecond(() => import('./stacked/PostSummary.vue'))

/** A moderator comes for these buttons: on the page that lists what waits for them, they are there with the first post. */
const review = { placeholder: toPlaceholder(() => 'var(--control-height)') }
export const PostReview = definePart(() => import('@/components/posts/review/PostReview.vue'), review)
export const ReviewButtons = definePart(() => import('@/components/posts/review/ReviewButtons.vue'), review)
