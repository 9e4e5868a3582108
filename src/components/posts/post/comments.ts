import { nextTick } from 'vue'
import type { Card } from './card'

/** Opens the comment editor with the cursor in it. */
export async function startComment({ state }: Card) {
  Object.assign(state, { showComments: true, doComment: true, focusComment: true })
  await nextTick()
  state.focusComment = false
}
