import type { ObjectDirective } from 'vue'
import { later } from '@/core/later'

const duration = 600

interface Press {
  run: () => void
  release: () => void
}
const presses = new WeakMap<HTMLElement, Press>()

/** `v-long-press="open"`: runs after a finger has stayed on the element for a moment. */
export const vLongPress: ObjectDirective<HTMLElement, () => void> = {
  mounted(element, { value }) {
    const press: Press = { run: value, release: () => {} }
    const release = () => press.release()
    presses.set(element, press)
    element.addEventListener('touchstart', hold, { passive: true })
    element.addEventListener('touchend', release)
    element.addEventListener('touchcancel', release)
    element.addEventListener('pointercancel', release) // the page scrolls with the finger

    function hold(event: Event) {
      event.stopPropagation()
      release()
      press.release = later(() => press.run(), duration)
    }
  },
  updated(element, { value }) {
    presses.get(element)!.run = value
  },
  beforeUnmount: (element) => presses.get(element)?.release(),
}
