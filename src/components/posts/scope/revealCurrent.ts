import { nextTick, onMounted, onUpdated, type ShallowRef } from 'vue'
import { Route } from '@/core/router/router'
import { Top } from '@/core/shell/top'
import { showCurrent } from '@/components/ui/controls/showCurrent'

/** Of the page: the bar in which somebody has just chosen another link, and how far down the window it stood. */
let pressed: { name: string; top: number } | null = null
const getName = (bar: HTMLElement) => `${bar.ariaLabel} ${Route.params.workspace}`

/**
 * On a phone not all links of a bar fit: the current one is in sight. Each link makes the screen anew, and the bar stays
 * under the finger, with what was asked for below it. The bar must be positioned.
 */
export function revealCurrent(bar: Readonly<ShallowRef<HTMLElement | null>>) {
  const reveal = () => showCurrent(bar.value)
  const getTop = () => bar.value!.getBoundingClientRect().top
  onMounted(() => {
    reveal()
    const element = bar.value
    if (!element) return
    element.addEventListener('click', ({ target }) => {
      const isOther = (target as Element).closest('a:not([aria-current])')
      if (isOther) pressed = { name: getName(element), top: getTop() }
    })
    const area = element.closest('.scrollable')
    if (area && pressed?.name === getName(element)) Top.scrollFor(area, area.scrollTop + getTop() - pressed.top)
    void nextTick(() => (pressed = null))
  })
  onUpdated(reveal)
}
