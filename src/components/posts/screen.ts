import { Init } from '@/core/start/init'
import { User } from '@/core/user/user'
import { Posts } from '@/services/posts/posts'

/** The frame of every view, and what its screens need early. While a live campaign runs, nobody asks. */
export { default } from './Posts.vue'

export const hasScheduledPosts = async () =>
  !Init.lessXhrMode && User.hasRole('HAS_FEATURE_MANAGE_FUTURE_POSTS') && Posts.hasScheduledPosts()
