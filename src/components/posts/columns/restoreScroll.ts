import { onScopeDispose, watch, type ShallowRef } from 'vue'
import { ofPerson } from '@/core/user/person'

/** How far down each column was. */
const places = ofPerson(new Map<string, number>())

/** Each view of the posts has columns of its own. Scrolls one back to where it was, as soon as it is long enough. */
export function restoreScroll(name: string, area: Readonly<ShallowRef<HTMLElement | null>>) {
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
    /** Stops when the person scrolls. */
    onWheel: giveUp,
    onPointerdown: giveUp,
    onScroll: () => goal || places.set(name, area.value!.scrollTop),
  }
}
