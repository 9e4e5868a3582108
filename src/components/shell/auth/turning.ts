import { later } from '@/core/later'
import { Top } from '@/core/shell/top'

/** In ms. */
const rest = 200
const writing = 'input, textarea, [contenteditable=true]'

/**
 * Whoever turns their phone goes on reading where they were: at another width, all that stands above has another height.
 * Returns what stops that.
 */
export function keepPlaceWhenTurned(content: HTMLElement) {
  /** What one reads, and how much of it stands above the line where one does. */
  let read: { element: Element; part: number } | null = null
  let width = content.clientWidth
  const getLine = () => content.getBoundingClientRect().top + content.clientHeight / 3

  function note() {
    const line = getLine()
    const element = document.elementFromPoint(content.getBoundingClientRect().left + content.clientWidth / 2, line)
    if (!element || element === content || !content.contains(element)) return // a dialog lies over the page
    const { top, height } = element.getBoundingClientRect()
    read = { element, part: (line - top) / height }
  }

  let wait = () => {}
  let wentOnAt = -Infinity
  function onScroll() {
    wait()
    if (performance.now() - wentOnAt > rest) read = null // else nobody has scrolled
    wait = later(note, rest)
  }

  function goOn(place: NonNullable<typeof read>) {
    const { top, height } = place.element.getBoundingClientRect()
    if (!height) return
    Top.scrollFor(content, content.scrollTop + top + place.part * height - getLine())
    // Whoever is writing sees what they write.
    const { activeElement: field } = document
    if (content.contains(field) && field!.matches(writing)) field!.scrollIntoView({ block: 'nearest' })
    read = place
    wentOnAt = performance.now()
  }

  const observer = new ResizeObserver(() => {
    const place = read
    const isTurned = width !== content.clientWidth
    width = content.clientWidth
    // The browser and the lists have their own ways to hold what is in view: this comes after them.
    if (isTurned && place && content.scrollTop) requestAnimationFrame(() => goOn(place))
  })
  observer.observe(content)
  content.addEventListener('scroll', onScroll, { passive: true })
  return () => {
    wait()
    observer.disconnect()
    content.removeEventListener('scroll', onScroll)
  }
}
