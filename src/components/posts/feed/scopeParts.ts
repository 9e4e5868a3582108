import { loadPart } from '@/core/parts'
import { definePart } from '@/components/ui/definePart'

const loadHeader = () => import('./FeedHeader.vue')
const loadStatuses = () => import('./filters/StatusTabs.vue')

/** Only the feed of a category, workspace or folder has these: the one of all posts, where everybody starts, doesn't wait for them. */
export const FeedHeader = definePart(loadHeader)
export const StatusTabs = definePart(loadStatuses)

/** They come with the posts, so that nothing moves. What doesn't come says so in its place. */
export const loadScopeParts = () => Promise.allSettled([loadPart(loadHeader), loadPart(loadStatuses)])
