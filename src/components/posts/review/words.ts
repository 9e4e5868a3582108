import type { Card } from '@/components/posts/post/card'
import { ForbiddenWords } from '@/services/posts/forbiddenWords'

/** Words of a post's text that its reviewer should know of. */
export function findForbiddenWords({ post, state, may }: Card) {
  const isScanned = !state.hideAll && !state.hideForSearch && (may('canReviewPost') || may('isScheduledPost'))
  return isScanned ? ForbiddenWords.findMatches(post.content) : []
}
