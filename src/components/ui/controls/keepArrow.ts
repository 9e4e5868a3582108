import { nextTick } from 'vue'
import { focusMoved } from '@/core/shell/focus'

const findArea = (element?: Element | null) => element?.closest('.scrollable')
/** Scrolls what lies around it, until it stands at this height again. */
export function putBack(element: Element, top: number) {
  for (let area = findArea(element); area; area = findArea(area.parentElement))
    area.scrollBy({ top: element.getBoundingClientRect().top - top, behavior: 'instant' })
}

/** Whatever else stands there changes or deletes the entry. */
const isArrow = (each: Element | null): each is HTMLElement => Boolean(each?.querySelector('[class^="icon-arrow-"]'))

/**
 * Moves an entry, and keeps the arrow that was pressed under the finger: the one that has come there belongs to another entry,
 * which the next press would move back. An arrow that leads no further leaves the focus to the other one beside it.
 */
export async function keepArrow(move: () => unknown, pressed: EventTarget | null = document.activeElement) {
  const arrow = pressed as HTMLElement
  const { top } = arrow.getBoundingClientRect()
  await move()
  await nextTick()
  // Whoever has gone on to something else meanwhile stays there.
  if (![arrow, document.body].includes(document.activeElement as HTMLElement)) return
  const others = [arrow.previousElementSibling, arrow.nextElementSibling].filter(isArrow)
  const control = [arrow, ...others].find((each) => each.matches('button:enabled'))
  if (!control) return
  putBack(control, top)
  focusMoved(control)
}
