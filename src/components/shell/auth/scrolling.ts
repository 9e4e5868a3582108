import { onScopeDispose } from 'vue'
import { Modal } from '@/core/modal/modal'
import { findBeginning } from '@/core/shell/focus'

const pageKeys = ['PageDown', 'PageUp']
const allKeys = [...pageKeys, 'Home', 'End', ' ', 'ArrowDown', 'ArrowUp']

/**
 * The content is the one thing that scrolls: the keys reach it before anybody has clicked into it, and so does the wheel
 * over the bars. Returns what listens to the wheel.
 */
export function useScrolling(getContent: () => HTMLElement | null) {
  function onKey({ key, defaultPrevented, ctrlKey, metaKey, altKey }: KeyboardEvent) {
    const content = getContent()
    const focused = document.activeElement
    if (!content || defaultPrevented || ctrlKey || metaKey || altKey || Modal.hasModalOpened()) return
    const isInBar = content.parentElement!.contains(focused) && !content.contains(focused)
    const keys = focused === document.body ? allKeys : isInBar ? pageKeys : []
    // The browser then scrolls it for the same key.
    if (keys.includes(key)) findBeginning(content)!.focus({ preventScroll: true })
  }
  addEventListener('keydown', onKey)
  onScopeDispose(() => removeEventListener('keydown', onKey))

  return ({ target, deltaY, deltaMode, ctrlKey }: WheelEvent) => {
    const content = getContent()
    // The lists that a bar opens scroll by themselves.
    if (!content || ctrlKey || content.contains(target as Node) || (target as Element).closest('.panel')) return
    const top = deltaMode === WheelEvent.DOM_DELTA_LINE ? deltaY * 16 : deltaY
    // On a phone the springboard lies over it.
    const shown = content.inert ? [document.querySelector('.springboard')] : [content, findBeginning(content)]
    for (const area of new Set(shown)) area?.scrollBy({ top })
  }
}
