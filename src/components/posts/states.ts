import { secondary, type State } from '@/core/router/states'
import { Init } from '@/core/start/init'
import { User } from '@/core/user/user'
import { Posts } from '@/services/posts/posts'
import { Tags } from '@/services/tags/tags'
import { dynamic, feedStates, optional } from './feed/states'

/** What every screen of a view needs early; while a live campaign runs, nobody asks. */
const resolve: State['resolve'] = {
  hasScheduledPostsResolver: secondary(async () => {
    const isOffered = !Init.lessXhrMode && User.hasRole('HAS_FEATURE_MANAGE_FUTURE_POSTS')
    return isOffered && Posts.hasScheduledPosts()
  }),
  adminTagsResolver: secondary(async () => {
    const isOffered = !Init.lessXhrMode && User.hasRole('HAS_ADMIN_TAGS')
    return isOffered ? Tags.getAdminTags() : []
  }),
  tagsResolver: secondary(async () => {
    const isOffered = !Init.lessXhrMode && User.hasRole('SHOW_TAGS')
    return isOffered ? Tags.getTags() : []
  }),
}

/** A view of the posts: its states lie within it, and another view rebuilds everything around them. */
const createView = (name: string): State => ({
  name: `auth.${name}`,
  url: `/${name}?{page:int}&{openEditor:bool}`,
  params: { page: optional(1, dynamic), openEditor: optional(false, dynamic) },
  abstract: true,
  component: () => import('./Posts.vue'),
  resolve,
})

export const states: State[] = Object.entries(feedStates).flatMap(([view, states]) => [createView(view), ...states])
