import { Alert } from '@/core/alert/alert'
import { Modal } from './modal'

/** Closes what lies on top, as Escape, a long swipe and the phone's back button do; false when nothing does. */
export function closeTop() {
  if (Alert.dismiss()) return true
  if (!Modal.hasModalOpened()) return false
  Modal.closeLastModal()
  return true
}
