/** The screen of every feed, and what it shows: they come together. */
export { default } from './Feed.vue'
export { findFeed } from './sources'
export { loadStacked } from '@/components/posts/post/rareParts'
