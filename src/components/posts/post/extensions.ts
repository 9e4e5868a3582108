import { markRaw, shallowReactive, type Component } from 'vue'
import { definePart } from '@/components/ui/definePart'
import { withTexts } from '@/components/ui/withTexts'
import type { ComponentLoader } from '@/core/router/views'
import type { Post } from '@/services/posts/records'

/** A place in the card for another feature's own card: a campaign, a mission, a slot … */
interface PostExtension {
  name: string
  /** Whether the post carries such a thing. */
  isShown: (post: Post) => boolean
  component: Component
}

/** Of the page, as all parts of the client are. */
export const postExtensions = shallowReactive<PostExtension[]>([])

/** A feature draws what posts carry of it. Its component gets the `post`. */
export function extendPosts(name: string, isShown: PostExtension['isShown'], load: ComponentLoader) {
  postExtensions.push({ name, isShown, component: markRaw(definePart(withTexts(load))) })
}
