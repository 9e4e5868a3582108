import { ref } from 'vue'
import { firstScreen } from '@/core/firstScreen'
import { wait } from '@/core/later'
import { Init } from '@/core/start/init'
import { onPersonChange } from '@/core/user/person'
import { User } from '@/core/user/user'
import { Posts } from '@/services/posts/posts'
import { LastLook } from './lastLook'

const lastLook = new LastLook('hasScheduledPosts')
export const hadScheduledPosts = () => lastLook.hadSome

let asked: Promise<boolean> | null = null
onPersonChange(() => (asked = null))
async function ask() {
  const hasSome = await Posts.hasScheduledPosts()
  lastLook.note(hasSome)
  return hasSome
}
const askOnce = () => (asked ??= ask().finally(() => (asked = null)))

/** While a live campaign runs, nobody asks. */
const mayHaveSome = () => !Init.lessXhrMode && User.hasRole('HAS_FEATURE_MANAGE_FUTURE_POSTS')

/** Whether the reader has scheduled posts. */
export async function hasScheduledPosts() {
  if (!mayHaveSome()) return false
  if (lastLook.hadSome !== undefined) await firstScreen
  return askOnce()
}

/** Of the page: it grows when the reader sends a post that waits for a moderator or its date. The feed leads there at once. */
export const sentForLater = ref(0)
export function noteSentForLater() {
  if (!mayHaveSome()) return
  lastLook.note(true)
  sentForLater.value++
}

/** On somebody's first visit the feed waits a moment for the answer, which comes with the posts as a rule. */
export async function findScheduledPosts() {
  if (mayHaveSome() && lastLook.hadSome === undefined) await Promise.race([askOnce().catch(() => {}), wait(300)])
}
