import { onScopeDispose, watch, type ShallowRef } from 'vue'

/** How far down each column was. */
const places = new Map<string, number>()

/** Every change of screen makes the columns anew: they come back where one was in them, as soon as they are long enough. */
export function keepScroll(name: string, area: Readonly<ShallowRef<HTMLElement | null>>) {
  let goal = places.get(name) ?? 0
  const giveUp = () => (goal = 0)
  const resize = new ResizeObserver(() => {
    if (!goal || !area.value) return
    area.value.scrollTop = goal
    if (area.value.scrollTop >= goal - 1) giveUp()
  })
  watch(area, (element) => {
    resize.disconnect()
    if (element?.firstElementChild) resize.observe(element.firstElementChild)
  })
  onScopeDispose(() => resize.disconnect())

  return {
    /** Whoever scrolls by themselves goes where they want. */
    onWheel: giveUp,
    onPointerdown: giveUp,
    onScroll: () => goal || places.set(name, area.value!.scrollTop),
  }
}
