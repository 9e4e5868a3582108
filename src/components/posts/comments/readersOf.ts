import { findNewcomers, toReader } from '@/services/people/readers'
import type { Post } from '@/services/posts/records'
import type { Readers as FeedReaders } from '@/services/workspaces/readers'
import { findOrigin } from './origin'

/** For whom something is written under a post. */
export interface Readers {
  /** Since when the page has known them, in ms. */
  at?: number
  /** Its author and the moderators. */
  isReview?: boolean
  workspaceId?: number
  /** Where a post is for chosen people: these, by `toReader`. */
  targets?: string[]
  /** The same in drafts of earlier releases. */
  targetIds?: number[]
  /** Who could read the data feed. */
  feed?: FeedReaders
  /** Others can by now, which was no news to the post. */
  hasOthers?: boolean
}

export const toReaders = ({ waiting_for_review, workspace, targetUsers }: Post): Readers => ({
  at: Date.now(),
  ...(waiting_for_review && { isReview: true }),
  workspaceId: Number(workspace.id),
  ...(workspace.subscription_less && { targets: (targetUsers ?? []).map(toReader) }),
})

/** Key of what somebody must know who has begun to write to these: others can read it by now. */
export function findNewReaders(known: Readers, post: Post) {
  const now = toReaders(post)
  if (known.isReview) return now.isReview ? null : 'UI_COMMENT_NOW_PUBLIC'
  const isSame = now.workspaceId === known.workspaceId
  const targets = known.targets ?? known.targetIds?.map(String)
  const isOpened = targets && (!now.targets || findNewcomers(now.targets, targets).length > 0)
  return isSame && !known.hasOthers && !isOpened ? null : 'UI_COMMENT_OTHER_READERS'
}

/** Key of what an answer to such words must say: it is no word between the two any more. */
export const findAudience = (post: Post) =>
  post.comments?.some((comment) => findOrigin(comment, post)) ? 'UI_ALL_READ_COMMENT' : null
