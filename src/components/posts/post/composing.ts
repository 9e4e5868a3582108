import { Carousel } from '@/components/files/carousel/carousel'
import { hasAction, runAction, type ComposerPreset } from '@/core/navbar/actions'
import type { Card } from './card'

export const canCompose = () => hasAction('openComposer')

/** Closes the image viewer first, which would cover the composer. */
export function compose({ props }: Card, preset: ComposerPreset) {
  if (props.inCarousel) Carousel.initCarouselState()
  runAction('openComposer', preset)
}

export const editPost = (card: Card) => compose(card, { post: card.post })
