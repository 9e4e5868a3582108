import { Alert } from '@/core/alert/alert'
import { Modal } from './modal'
import { openPopups } from './popups'

/**
 * Closes what lies on top, as Escape and a long swipe do; false when nothing does. A question that only a click beside it
 * leaves open takes it for its cancel button.
 */
export function closeTop() {
  const question = Alert.dialog
  if (question?.type === 'prompt' && !question.clickOutsideToDismiss) {
    Alert.cancel()
    return true
  }
  if (Alert.dismiss()) return true
  if (!Modal.hasModalOpened()) return false
  Modal.closeLastModal()
  return true
}

/** Panels that lie below all dialogs, such as the phone's home of widgets: only the back button closes them. */
const getTopPanel = () => Modal.getTop(({ clickOutsideToDismiss }) => clickOutsideToDismiss)

/** Closes what Escape closes, also where the focus is elsewhere, and then the panels below. */
export function closeBeforeBack() {
  const closePopup = [...openPopups].at(-1)
  if (closePopup) closePopup()
  else if (!closeTop()) {
    const panel = getTopPanel()
    if (panel) Modal.close(panel.name)
    return Boolean(panel)
  }
  return true
}

/** Whether the back button has something to close. */
export const hasOpen = () =>
  openPopups.size > 0 || Boolean(Alert.dialog) || Modal.hasModalOpened() || Boolean(getTopPanel())

/** The browser's back button does the same as the back arrow of a dialog that has one, and else as its way out. */
export function stepBack() {
  const top = Modal.hasModalOpened() && !Alert.dialog && !openPopups.size && Modal.getTop()
  if (!top || (top.clickOutsideToDismiss && !top.showPrevButton)) return closeBeforeBack()
  top.prevCallback()
  return true
}
