import { firstScreen } from '@/core/firstScreen'
import { Init } from '@/core/start/init'
import { LastingStore } from '@/core/storage'
import { User } from '@/core/user/user'
import { Posts } from '@/services/posts/posts'

/** Who had scheduled posts at the last look: the link to them stands from the start, and pushes nothing down. */
const key = 'hasScheduledPosts'

export const hadScheduledPosts = () => LastingStore.get(key) === User.getUserObject()?.id

/** Whether the reader has scheduled posts. While a live campaign runs, nobody asks. */
export async function hasScheduledPosts() {
  if (Init.lessXhrMode || !User.hasRole('HAS_FEATURE_MANAGE_FUTURE_POSTS')) return false
  if (hadScheduledPosts()) await firstScreen
  const hasSome = await Posts.hasScheduledPosts()
  if (hasSome) LastingStore.set(key, User.getUserObject()?.id)
  else LastingStore.remove(key)
  return hasSome
}
