import type { ObjectDirective } from 'vue'

const listeners = new WeakMap<Element, (height: number) => void>()

// One observer for the whole page. The browser doesn't lay out what is far from the view, so its height is reported
// only when it comes near.
const observer = new ResizeObserver((entries) => {
  for (const { target, contentRect } of entries) if (contentRect.height) listeners.get(target)?.(contentRect.height)
})

/** Reports an element's height, now and whenever it changes, without forcing a layout. */
export const vHeight: ObjectDirective<HTMLElement, (height: number) => void> = {
  mounted(element, { value }) {
    listeners.set(element, value)
    observer.observe(element)
  },
  unmounted: (element) => observer.unobserve(element),
}
