import { nextTick } from 'vue'
import { focusMoved } from '@/core/shell/focus'

/**
 * For an entry that moves only once its list has been loaded anew. The arrow that was pressed stays under the finger: the one
 * that has come there belongs to another entry, which the next press would move back.
 */
export async function keepArrow(load: () => Promise<unknown>) {
  const arrow = document.activeElement as HTMLElement
  const { top } = arrow.getBoundingClientRect()
  await load()
  await nextTick()
  // Whoever has gone on to something else meanwhile stays there.
  if (arrow.matches('button') && [arrow, document.body].includes(document.activeElement as HTMLElement))
    focusMoved(arrow, top)
}
