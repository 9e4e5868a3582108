/**
 * Calls back when an element may have another size, or lie elsewhere: what stands beside it, or around it, moves it as well.
 * Only the page's layout counts, not how far somebody has scrolled. Returns its own undo.
 */
export function watchLayout(element: Element, look: () => void) {
  const observer = new ResizeObserver(look)
  const arrivals = new MutationObserver(observe)
  function observe() {
    for (let each: Element | null = element; each; each = each.parentElement) {
      observer.observe(each)
      if (each.parentElement) arrivals.observe(each.parentElement, { childList: true })
      for (const neighbour of each.parentElement?.children ?? []) observer.observe(neighbour)
    }
  }
  observe()
  return () => {
    observer.disconnect()
    arrivals.disconnect()
  }
}
