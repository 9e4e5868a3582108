import { nextTick } from 'vue'
import type { Card } from './card'
import { openPost } from './openPost'

/** Opens the comment editor with the cursor in it, and the post around it. */
export async function startComment(card: Card) {
  const { state, props } = card
  if (props.template === 'stacked') openPost(card)
  Object.assign(state, { hideAll: false, showComments: true, doComment: true, focusComment: true })
  await nextTick()
  state.focusComment = false
}

/** The reader wants the last word: the post takes this final status when their comment is sent. */
export function startLastWord(card: Card, statusId: number) {
  card.post.nextStatusId = statusId
  return startComment(card)
}
