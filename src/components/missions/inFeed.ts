/*
 * Adds the attached mission to posts that have one, for readers with the role.
 */
import { User } from '@/core/user/user'
import { extendPosts } from '@/components/posts/post/extensions'

extendPosts(
  'mission',
  (post) => Boolean(post.one_mission) && User.hasRole('HAS_MISSIONS'),
  () => import('./list/AttachedMission.vue'),
)
