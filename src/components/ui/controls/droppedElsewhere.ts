const getPoint = (event: Event): MouseEvent | Touch =>
  'changedTouches' in event ? (event as TouchEvent).changedTouches[0] : (event as MouseEvent)

/**
 * Whether somebody let go of a row over another list than its own. Beside all lists, and over the row that holds its
 * own list, it stays where it was shown last. With `isTree`, what another row of the same list holds is elsewhere, too.
 */
export function isDroppedElsewhere(row: HTMLElement, event: Event, isTree = false) {
  const { clientX, clientY } = getPoint(event)
  const under = document.elementFromPoint(clientX, clientY)?.closest('.sortable > ul > li')
  const own = row.parentElement!
  if (!under || under.parentElement === own || under.contains(own) || row.contains(under)) return false
  return isTree || !own.contains(under)
}
