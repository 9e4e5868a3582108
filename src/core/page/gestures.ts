import { Config } from '@/core/config/config'
import { closeTop } from '@/core/modal/closeTop'
import { keepPageFromFiles } from './droppedFiles'
import { measureKeyboard } from './keyboardSpace'
import { guardPresses } from './presses'
import { scrollByWheel } from './scrollWheel'
import { keepSliders } from './sliders'
import { listenToSwipes } from './swipes'

/**
 * Keys that put a word together, as in Chinese, belong to the keyboard: Enter then sends nothing, anywhere. Their code alone
 * tells: to Safari, the word has ended with the last one, and on Android, "Search" and "Send" are meant while it hasn't.
 */
function leaveComposing() {
  const leave = (event: KeyboardEvent) => {
    if (event.keyCode === 229 && event.key !== 'Unidentified') event.stopImmediatePropagation()
  }
  addEventListener('keydown', leave, true)
}

/**
 * Android's keyboards put every word together, until a blank or another field ends it. Vue reads a field only then: searches
 * would find nothing meanwhile, and a message would leave without its last word.
 */
function readWordsAtOnce() {
  addEventListener('input', ({ target }) => void ((target as { composing?: boolean }).composing = false), true)
}

/** A component that handles Escape itself, such as a list below a field, stops the key from getting here. */
export function listenToEscape() {
  addEventListener('keydown', (event) => {
    if (event.key === 'Escape' && !event.defaultPrevented) closeTop()
  })
}

/**
 * Safari on Macs gives a pressed button no focus. What closes once the focus has left it would stay open, and a dialog
 * wouldn't lead back to its button.
 */
export function focusPressedButtons() {
  if (!Config.isSafari || Config.isMobileOS) return
  addEventListener('mousedown', (event) => {
    const button = (event.target as Element).closest<HTMLElement>('button:not(:disabled)')
    if (!button || event.defaultPrevented || button.closest('[draggable=true]')) return
    event.preventDefault() // Safari would take the focus away again
    button.focus({ preventScroll: true })
  })
}

export function listenToGestures() {
  leaveComposing()
  readWordsAtOnce()
  listenToSwipes()
  listenToEscape()
  measureKeyboard()
  guardPresses()
  keepSliders()
  scrollByWheel()
  focusPressedButtons()
  keepPageFromFiles()
}
