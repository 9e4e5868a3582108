import { Init } from '@/core/start/init'
import { User } from '@/core/user/user'
import { Posts } from '@/services/posts/posts'
import { Tags } from '@/services/posts/tags/tags'

/** The frame of every view, and what its screens need early. While a live campaign runs, nobody asks. */
export { default } from './Posts.vue'

const isOffered = (role: string) => !Init.lessXhrMode && User.hasRole(role)

export const hasScheduledPosts = async () => isOffered('HAS_FEATURE_MANAGE_FUTURE_POSTS') && Posts.hasScheduledPosts()
export const getAdminTags = async () => (isOffered('HAS_ADMIN_TAGS') ? Tags.getAdminTags() : [])
export const getTags = async () => (isOffered('SHOW_TAGS') ? Tags.getTags() : [])
