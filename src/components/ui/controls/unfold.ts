import { nextTick } from 'vue'
import { putBack } from './keepArrow'

/**
 * Opens or closes the form below the head of a row. The head stays where it was pressed, also when another form closes above
 * it, so that the next press there closes this one. Only at the lower edge does the page move, by as much as the
 * `scroll-margin` of an open row's head asks for.
 */
export async function unfold(head: HTMLElement, change: () => void) {
  const { top } = head.getBoundingClientRect()
  change()
  await nextTick()
  putBack(head, top)
  head.scrollIntoView({ block: 'nearest' })
}
