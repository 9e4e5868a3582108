import { nextTick } from 'vue'
import type { Comment } from '@/services/comments/records'
import type { Post } from '@/services/posts/records'
import type { Card } from './card'

/** Whoever tells it first, the answer or the live channel: a comment stands there once. */
export function addComment({ comments }: Post, comment: Comment) {
  if (!comments.some(({ id }) => id === comment.id)) comments.push(comment)
}

/** Opens the comment editor with the cursor in it. */
export async function startComment({ state }: Card) {
  Object.assign(state, { showComments: true, doComment: true, focusComment: true })
  await nextTick()
  state.focusComment = false
}
