const rowHeight = 91
const distance = 20
const interval = 33

/** Which way to scroll for a dragged row whose top lies `top` below the area's: down, up, or not at all. */
export function getScrollDirection(top: number, areaHeight: number) {
  if (top + rowHeight > areaHeight) return 1
  return top < 0 ? -1 : 0
}

function findScrollArea(element: HTMLElement | null): HTMLElement {
  if (!element) return document.documentElement
  const isScrollable = /auto|scroll/.test(getComputedStyle(element).overflowY)
  return isScrollable && element.scrollHeight > element.clientHeight ? element : findScrollArea(element.parentElement)
}

/** Scrolls what lies around a row while it is dragged near an edge. Returns its own undo. */
export function scrollWhileDragging(row: HTMLElement, pressedAt: number) {
  const area = findScrollArea(row.parentElement)
  const grip = pressedAt - row.getBoundingClientRect().top
  let timer = 0

  const stop = () => {
    clearInterval(timer)
    timer = 0
  }
  function follow({ clientY }: PointerEvent) {
    const { top, bottom } = area.getBoundingClientRect()
    const visibleTop = Math.max(top, 0)
    const direction = getScrollDirection(clientY - grip - visibleTop, Math.min(bottom, innerHeight) - visibleTop)
    if (!direction) stop()
    else timer ||= window.setInterval(() => area.scrollBy(0, direction * distance), interval)
  }
  document.addEventListener('pointermove', follow)
  return () => {
    stop()
    document.removeEventListener('pointermove', follow)
  }
}
