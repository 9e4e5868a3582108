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
