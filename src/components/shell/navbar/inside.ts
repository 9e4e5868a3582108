import type { ObjectDirective } from 'vue'
import { watchLayout } from '@/presentation/watchLayout'

const margin = 8
const watched = new WeakMap<HTMLElement, () => void>()

/** Moves a menu as far sideways as the window needs to show all of it, wherever its entry stands in the bar. */
function place(menu: HTMLElement) {
  menu.style.translate = ''
  const { left, right } = menu.getBoundingClientRect()
  const room = document.documentElement.clientWidth - margin
  const shift = Math.max(margin - left, Math.min(0, room - right))
  if (shift) menu.style.translate = `${shift}px`
}

export const vInside: ObjectDirective<HTMLElement> = {
  mounted: (menu) =>
    void watched.set(
      menu,
      watchLayout(menu, () => place(menu)),
    ),
  unmounted: (menu) => watched.get(menu)?.(),
}
