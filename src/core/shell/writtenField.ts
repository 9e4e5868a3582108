import { nextTick } from 'vue'
import { Broadcast } from '@/core/dispatcher'
import { focusOn } from './focus'

/** What people write in, unlike a box to tick. */
export const textFields =
  'textarea, [contenteditable=true], input:not([type=checkbox], [type=radio], [type=range], [type=file])'

/**
 * Whoever is asked before they leave, and stays, goes on in the text field where they wrote last. On a phone, the keyboard
 * would cover what they look at.
 */
export function goOnWriting() {
  let written: HTMLElement | null = null
  let field: Element | null = null
  document.addEventListener(
    'input',
    ({ target }) => {
      if (!(target as Element).matches(textFields)) return
      written = target as HTMLElement
      field = written.closest('.field')
    },
    true,
  )
  Broadcast.addListener('leaving:refused', async () => {
    await nextTick() // the question gives the focus back first
    if (matchMedia('(pointer: coarse)').matches) return
    // An editor may have come in the place of a plain field.
    focusOn(written?.isConnected ? written : field?.querySelector<HTMLElement>(textFields))
  })
}
