import { confirmReading } from '@/services/posts/confirmReading'
import { isPostOutdated } from '@/services/posts/dates'
import type { Card } from './card'

/** The whole post takes the place of its excerpt. */
export function openPost({ post, state }: Card) {
  confirmReading(post)
  Object.assign(state, { forceDefaultView: true, isReadMore: true })
  if (isPostOutdated(post)) state.hideAll = false
}
