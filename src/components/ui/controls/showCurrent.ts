/** Scrolls a bar of links or tabs to the current one, which may lie beyond the edge of a phone. */
export function showCurrent(bar?: HTMLElement | null) {
  const current = bar?.querySelector<HTMLElement>('[aria-current="page"], [aria-selected="true"]')
  if (current) bar!.scrollLeft = current.offsetLeft - (bar!.clientWidth - current.offsetWidth) / 2
}
