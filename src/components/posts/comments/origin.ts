import type { Comment } from '@/services/posts/comments/records'
import type { Post } from '@/services/posts/records'

/**
 * Key of what tells the words between author and moderator from the public comments among which they stand once the post
 * is out. Some servers name them; else their date says so.
 */
export function findOrigin({ isReviewInstruction, created_at }: Comment, { waiting_for_review, reviewed_at }: Post) {
  if (waiting_for_review) return null
  if (isReviewInstruction) return 'UI_FOR_AUTHOR_AND_MANAGERS'
  return isReviewInstruction === undefined && reviewed_at && created_at < reviewed_at ? 'UI_BEFORE_APPROVAL' : null
}
