import { refuseAs } from '@/core/refusals'
import { stagger } from '@/core/stagger'
import { askThere } from '@/services/askThere'
import { Dispatcher, postTopics } from '@/services/notifications/topics'
import { Posts } from '@/services/posts/posts'
import type { Post } from '@/services/posts/records'
import { renewRecord } from '@/services/registry'
import { findNewReaders as findNewFeedReaders, mayGrow, noteReaders, unlessSlow } from '@/services/workspaces/readers'
import { Workspaces } from '@/services/workspaces/workspaces'
import type { Draft } from './drafts'
import { holdsDraft } from './target'
import { findNewReaders, toReaders, type Readers } from './readersOf'

// People write differently to a moderator, to some colleagues and to everybody. A post may come out, move or be sent to
// others meanwhile: whoever is writing under it must know.

const isWatched = (post: Post) => Boolean(post.waiting_for_review) || holdsDraft({ postItem: post })
const renewal = stagger(() => Posts.filter(isWatched).forEach(renewRecord), { within: 0 })
Dispatcher.addListener(postTopics, ({ post_id: id }) => {
  const post = id && Posts.find(id)
  if (!id || (post && isWatched(post))) renewal.ask() // every open window hears of each new post
})

/** Whoever has begun to write under a post writes to those who can read its data feed at that moment. */
export function noteFeed({ readers }: Draft, { waiting_for_review, workspace }: Post) {
  if (!readers || readers.feed || waiting_for_review || workspace.subscription_less) return
  void noteReaders(readers, Workspaces.getWorkspaceInfos(workspace.id))
}

/** Whether its writer must look at this again: who reads the post by now, not every server tells by itself. */
async function hasOthers(readers: Readers, shown: Readers, { id }: Post, isForFew: boolean) {
  const { feed, workspaceId } = readers
  const isMoved = workspaceId !== shown.workspaceId // which its writer reads
  const mayHaveOthers = !isMoved && mayGrow(feed)
  if (!isForFew && !mayHaveOthers) return false
  const post = await askThere(() => Posts.readPost(id))
  if (isForFew && findNewReaders(shown, post)) return true
  const others = mayHaveOthers && (await findNewFeedReaders(post.workspace.id, feed))
  if (!others) return false
  Object.assign(readers, { feed: others, hasOthers: true })
  return true
}

/**
 * Call it when somebody sends a comment. What this returns rejects if others have come: the writer then reads of them, so
 * the next try is for all.
 */
export function seeReaders({ readers }: Draft, post?: Post) {
  if (!readers || !post) return undefined
  const shown = toReaders(post)
  const isForFew = Boolean(shown.isReview || shown.targets || shown.isForFew)
  return async (isLate: boolean) => {
    const isHeld = await unlessSlow(isForFew || isLate, () => hasOthers(readers, shown, post, isForFew))
    if (isHeld) throw refuseAs('UI_COMMENT_HELD') // whoever has gone on meanwhile doesn't see the form
  }
}
