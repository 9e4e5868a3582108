import { Alert } from '@/core/alert/alert'
import { Modal } from './modal'

/** Closes what lies on top, as Escape and a long swipe do; false when nothing does. */
export function closeTop() {
  if (Alert.dismiss()) return true
  if (!Modal.hasModalOpened()) return false
  Modal.closeLastModal()
  return true
}

/** The back button also closes panels that lie below all dialogs, such as the phone's home of widgets. */
export function closeBeforeBack() {
  if (closeTop()) return true
  const top = Modal.getTop(({ clickOutsideToDismiss }) => clickOutsideToDismiss)
  if (top) Modal.close(top.name)
  return Boolean(top)
}

/** The browser's back button does the same as the back arrow of a dialog that has one. */
export function stepBack() {
  const top = Modal.hasModalOpened() && !Alert.dialog && Modal.getTop()
  if (!top || (top.clickOutsideToDismiss && !top.showPrevButton)) return closeBeforeBack()
  top.prevCallback()
  return true
}
