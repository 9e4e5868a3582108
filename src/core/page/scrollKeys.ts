import { Modal } from '@/core/modal/modal'
import { findBeginning, focusOn } from '@/core/shell/focus'

const pageKeys = ['PageDown', 'PageUp']
const allKeys = [...pageKeys, 'Home', 'End', ' ', 'ArrowDown', 'ArrowUp']

/** The content is the one thing that scrolls: the keys reach it before anybody has clicked into it. */
export function scrollByKeys() {
  addEventListener('keydown', ({ key, defaultPrevented, ctrlKey, metaKey, altKey }) => {
    const content = document.querySelector('main')
    const focused = document.activeElement
    if (!content || defaultPrevented || ctrlKey || metaKey || altKey || Modal.hasModalOpened()) return
    const isInBar = content.parentElement!.contains(focused) && !content.contains(focused)
    const keys = focused === document.body ? allKeys : isInBar ? pageKeys : []
    // The browser then scrolls it for the same key.
    if (keys.includes(key)) focusOn(findBeginning(content))
  })
}
