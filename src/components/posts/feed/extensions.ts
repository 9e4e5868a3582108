import { shallowReactive, type VNode } from 'vue'
import type { FeedContent } from './feed'

/** Called for each post of a feed with its place in the list, from 0: what is to stand after it, or nothing. */
type FeedExtension = (feed: FeedContent, index: number) => VNode | false | null | undefined

/** Of the page, as all parts of the client are. */
export const feedExtensions = shallowReactive<FeedExtension[]>([])

/** Lets another feature put something between the posts: `extendFeed((feed, index) => feed.isHome && h(…))`. */
export const extendFeed = (getNext: FeedExtension) => void feedExtensions.push(getNext)

/** Called for each feed: what is to stand above its posts, or nothing. */
type FeedOpening = (feed: FeedContent) => VNode | false | null | undefined

/** Of the page. */
export const feedOpenings = shallowReactive<FeedOpening[]>([])

/** Lets another feature put something above the posts. */
export const openFeedWith = (getNode: FeedOpening) => void feedOpenings.push(getNode)
