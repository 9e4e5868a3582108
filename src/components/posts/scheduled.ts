import { firstScreen } from '@/core/firstScreen'
import { wait } from '@/core/later'
import { Init } from '@/core/start/init'
import { LastingStore } from '@/core/storage'
import { User } from '@/core/user/user'
import { Posts } from '@/services/posts/posts'

/**
 * What the last look found, and for whom. The link to the scheduled posts stands above the feed from the start then, and
 * pushes down nothing that somebody reads.
 */
const key = 'hasScheduledPosts'
interface Found {
  userId?: number
  hasSome: boolean
}

function remember() {
  const found = LastingStore.get<Found>(key)
  return found?.userId === User.getUserObject()?.id ? found?.hasSome : undefined
}
export const hadScheduledPosts = () => remember() ?? false

let asked: Promise<boolean> | null = null
async function ask() {
  const hasSome = await Posts.hasScheduledPosts()
  LastingStore.set(key, { userId: User.getUserObject()?.id, hasSome } satisfies Found)
  return hasSome
}
const askOnce = () => (asked ??= ask().finally(() => (asked = null)))

/** While a live campaign runs, nobody asks. */
const mayHaveSome = () => !Init.lessXhrMode && User.hasRole('HAS_FEATURE_MANAGE_FUTURE_POSTS')

/** Whether the reader has scheduled posts. */
export async function hasScheduledPosts() {
  if (!mayHaveSome()) return false
  if (remember() !== undefined) await firstScreen
  return askOnce()
}

/** On somebody's first visit the feed waits a moment for the answer, which comes with the posts as a rule. */
export async function findScheduledPosts() {
  if (mayHaveSome() && remember() === undefined) await Promise.race([askOnce().catch(() => {}), wait(300)])
}
