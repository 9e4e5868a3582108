import { shallowReactive, type VNode } from 'vue'
import type { FeedContent } from './feed'

/** Called for each post of a feed with its place in the list, from 0: what is to stand after it, or nothing. */
export type FeedExtension = (feed: FeedContent, index: number) => VNode | false | null | undefined

export const feedExtensions = shallowReactive<FeedExtension[]>([])

/** Lets another feature put something between the posts: `extendFeed((feed, index) => feed.isHome && h(…))`. */
export const extendFeed = (getNext: FeedExtension) => void feedExtensions.push(getNext)
