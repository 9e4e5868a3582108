import type { ObjectDirective } from 'vue'

const margin = 8
const sizes = new WeakMap<HTMLElement, ResizeObserver>()

/** Moves a menu as far sideways as the window needs to show all of it, wherever its entry stands in the bar. */
function place(menu: HTMLElement) {
  menu.style.translate = ''
  const { left, right } = menu.getBoundingClientRect()
  const room = document.documentElement.clientWidth - margin
  const shift = Math.max(margin - left, Math.min(0, room - right))
  if (shift) menu.style.translate = `${shift}px`
}

export const vInside: ObjectDirective<HTMLElement> = {
  mounted(menu) {
    const size = new ResizeObserver(() => place(menu))
    size.observe(menu)
    size.observe(document.documentElement)
    sizes.set(menu, size)
  },
  unmounted: (menu) => sizes.get(menu)?.disconnect(),
}
