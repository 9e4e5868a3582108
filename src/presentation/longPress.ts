import type { ObjectDirective } from 'vue'
import { later } from '@/core/later'

const duration = 600
/** In pixels: a finger never rests quite still. */
const leastMove = 20

interface Press {
  run: () => void
  release: () => void
}
const presses = new WeakMap<HTMLElement, Press>()

/**
 * `v-long-press="open"`: runs after a finger has stayed on the element for a moment. Meanwhile the system selects no words
 * there, and the finger's end presses nothing that has come below it.
 */
export const vLongPress: ObjectDirective<HTMLElement, () => void> = {
  mounted(element, { value }) {
    const press: Press = { run: value, release: () => {} }
    let hasRun = false
    const release = () => {
      press.release()
      element.classList.remove('is-held')
    }
    const end = (event: Event) => {
      release()
      if (hasRun) event.preventDefault() // or some phones take it for a click
      hasRun = false
    }
    presses.set(element, press)
    element.addEventListener('touchstart', hold, { passive: true })
    element.addEventListener('touchmove', move, { passive: true })
    element.addEventListener('touchend', end)
    element.addEventListener('touchcancel', release)
    element.addEventListener('pointercancel', release) // the page scrolls with the finger

    let start: Touch | undefined
    function move({ touches: [{ clientX, clientY }] }: TouchEvent) {
      if (start && Math.hypot(clientX - start.clientX, clientY - start.clientY) > leastMove) release()
    }
    function hold({ touches }: TouchEvent) {
      release()
      start = touches[0]
      hasRun = false
      element.classList.add('is-held')
      press.release = later(() => {
        hasRun = true
        press.run()
      }, duration)
    }
  },
  updated(element, { value }) {
    presses.get(element)!.run = value
  },
  beforeUnmount: (element) => presses.get(element)?.release(),
}
