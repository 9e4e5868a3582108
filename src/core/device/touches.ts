import { Phone } from './phone'
import { state } from './state'

const isTyped = (target: EventTarget | null) =>
  target instanceof Element && target.closest('input, textarea, [contenteditable]') !== null

/** Small moves within the text keep the keyboard; a scroll, or a touch beside the text, puts it away. */
export const closesKeyboard = (distance: number, target: EventTarget | null) => distance > 10 || !isTyped(target)

export function followTouches() {
  let startedAt = 0
  const begin = ({ touches }: TouchEvent) => (startedAt = touches[0].pageY)
  const move = ({ touches, target }: TouchEvent) => {
    const distance = Math.abs(touches[0].pageY - startedAt)
    if (state.device.isKeyboardOpen && closesKeyboard(distance, target)) Phone.closeKeyboard()
  }
  addEventListener('touchstart', begin, { passive: true })
  addEventListener('touchmove', move, { passive: true })
}
