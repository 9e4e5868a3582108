import type { ObjectDirective } from 'vue'

const listeners = new WeakMap<Element, (height: number) => void>()

// One for the whole page. What is far from the view isn't laid out, so nothing is told of it before it comes near.
const observer = new ResizeObserver((entries) => {
  for (const { target, contentRect } of entries) if (contentRect.height) listeners.get(target)?.(contentRect.height)
})

/** Tells how high an element is, now and whenever that changes, without asking for a layout. */
export const vHeight: ObjectDirective<HTMLElement, (height: number) => void> = {
  mounted(element, { value }) {
    listeners.set(element, value)
    observer.observe(element)
  },
  unmounted: (element) => observer.unobserve(element),
}
