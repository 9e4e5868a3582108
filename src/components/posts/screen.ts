/** The frame of every view, and what its screens need early. */
export { default } from './Posts.vue'
export { hasScheduledPosts } from './hasScheduledPosts'
