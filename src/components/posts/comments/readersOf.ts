import type { Post } from '@/services/posts/records'

/** For whom something is written under a post. */
export interface Readers {
  /** Its author and the moderators. */
  isReview?: boolean
  workspaceId?: number
  /** Where a post is for chosen people. */
  targetIds?: number[]
}

export const toReaders = ({ waiting_for_review, workspace, targetUsers }: Post): Readers => ({
  ...(waiting_for_review && { isReview: true }),
  workspaceId: Number(workspace.id),
  ...(workspace.subscription_less && { targetIds: (targetUsers ?? []).map(({ id }) => Number(id)) }),
})

/** Key of what somebody must know who has begun to write to these: others can read it by now. */
export function findNewReaders(known: Readers, post: Post) {
  const now = toReaders(post)
  if (known.isReview) return now.isReview ? null : 'UI_COMMENT_NOW_PUBLIC'
  const isSame = now.workspaceId === known.workspaceId
  const isOpened = known.targetIds && !now.targetIds?.every((id) => known.targetIds!.includes(id))
  return isSame && !isOpened ? null : 'UI_COMMENT_OTHER_READERS'
}
