import { later } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import { runAction } from '@/core/navbar/actions'
import { isWithin } from '@/core/router/router'
import { LocalStore } from '@/core/storage'

const key = 'searchBox.openWithKeyboardShortcut'

/** Whether Ctrl+F opens the box: yes, unless the person has turned that off. */
export function isWanted() {
  const isChosen = LocalStore.get<boolean>(key)
  if (isChosen === null) LocalStore.set(key, true)
  return isChosen ?? true
}
export const want = (isWanted: boolean) => LocalStore.set(key, isWanted)

/** Ctrl+F opens the box. Pressed once more, it opens the browser's own search in the page. Returns its undo. */
export function listenForShortcut() {
  function open(event: KeyboardEvent) {
    const { ctrlKey, metaKey, altKey, shiftKey } = event
    const isShortcut = (ctrlKey || metaKey) && !altKey && !shiftKey && event.key.toLowerCase() === 'f'
    if (!isShortcut || isWithin('auth.admin.**') || !isWanted()) return
    if (Modal.isOpen('search-box')) return void later(() => Modal.close('search-box'))
    event.preventDefault()
    event.stopImmediatePropagation()
    runAction('openSearch')
  }
  addEventListener('keydown', open, true)
  return () => removeEventListener('keydown', open, true)
}
