import { later } from '@/core/later'
import { Route } from '@/core/router/router'
import { Top } from '@/core/shell/top'
import { getScrolling } from '@/core/viewport'
import { Phone } from './phone'
import { state } from './state'

type Undo = () => void

let listening: Undo[] = []
/** Cancels the moves that are planned for when the keyboard is fully open. */
let pending: Undo[] = []
let isAdjusted = false

/** A tap beside a field leaves the focus on the page around it. */
const getFocusedField = () =>
  document.activeElement?.matches('body, button, a, [tabindex="-1"]') ? null : document.activeElement

/** Whether all of the element can be seen above the keyboard. */
function isInMobileViewport(element: Element, keyboardHeight: number) {
  const { top, bottom } = element.getBoundingClientRect()
  return top >= 0 && bottom <= (innerHeight || document.documentElement.clientHeight) - keyboardHeight
}

function schedule(run: () => void, delay = 0) {
  pending.push(later(run, delay))
}

function cancelPending() {
  for (const cancel of pending) cancel()
  pending = []
}

const scrollToMiddle = (field: Element) => field.scrollIntoView({ behavior: getScrolling(), block: 'center' })

/** A text of several lines would go on below the keyboard. */
const growsWithText = (field: Element) => field.matches('textarea, [contenteditable]')

/** iOS lays the keyboard over the page: the field must be moved into view, or the page get smaller. */
function setKeyboardToBottom(field: Element, keyboardHeight: number) {
  isAdjusted = true
  document.body.style.background = '#fff'
  const isCovered = !isInMobileViewport(field, keyboardHeight)
  const grows = growsWithText(field)
  if (!isCovered && !grows) return
  const position = Top.scrollableElScrollTop
  if (!position && Route.name === 'auth.chat.channel') {
    Phone.setKeyboardResize('body') // the messages get less room, and the last one stays in sight
    return
  }
  const area = field.closest('.scrollable')
  const isNearEnd = area && area.scrollHeight - position - field.getBoundingClientRect().top < keyboardHeight
  const getsSmaller = !position || isNearEnd || grows
  if (getsSmaller) Phone.setKeyboardResize('native')
  const delay = position ? 600 : 1000
  if (isCovered) schedule(() => scrollToMiddle(field), getsSmaller ? delay : 0)
}

/** The keyboard may come before the field has the focus. */
function adjustOnceFocused(keyboardHeight: number) {
  const field = getFocusedField()
  if (field) setKeyboardToBottom(field, keyboardHeight)
  else schedule(() => adjustOnceFocused(keyboardHeight), 100)
}

function keyboardWillShow({ keyboardHeight = 0 }: { keyboardHeight?: number }) {
  const { device } = state
  if (device.platform === 'ios') {
    if (!keyboardHeight) return
    cancelPending()
    adjustOnceFocused(keyboardHeight)
  } else {
    const field = getFocusedField()
    if (field && !isInMobileViewport(field, keyboardHeight)) field.scrollIntoView({ block: 'center' })
  }
  device.isKeyboardOpen = true
}

function keyboardWillHide() {
  cancelPending()
  later(() => {
    state.device.isKeyboardOpen = false
    if (document.activeElement instanceof HTMLElement) document.activeElement.blur()
    if (!isAdjusted) return
    document.body.removeAttribute('style')
    schedule(() => Phone.setKeyboardResize('none'), 100) // until then, the phone gives the page its room back
  })
}

/** Without a field there is no keyboard: nobody tells of one that closes while the application is in the background. */
function followFields() {
  const leave = () => later(() => (state.device.isKeyboardOpen &&= Boolean(getFocusedField())))
  addEventListener('focusout', leave)
  return () => removeEventListener('focusout', leave)
}

/** Called again whenever the application comes back to the foreground. */
export function configureKeyboard() {
  if (listening.length) return
  if (!getFocusedField()) state.device.isKeyboardOpen = false
  if (state.device.platform === 'ios') Phone.setAccessoryBarVisible(false)
  listening = [
    Phone.listen('keyboardWillShow', keyboardWillShow),
    Phone.listen('keyboardWillHide', keyboardWillHide),
    followFields(),
  ]
}

export function unconfigureKeyboard() {
  for (const stop of listening) stop()
  listening = []
}
