/** No honest table has so many, and an ordinary one with as many cells would take half a second. */
const mostPlaces = 500_000

/**
 * Where cells share their borders, browsers compare each place of the grid with those around it, also the empty ones: a
 * few cells that reach far would keep them busy for minutes. Such a table draws its cells apart, and keeps them all.
 */
export function lighten(table: HTMLTableElement) {
  const wide = table.querySelectorAll<HTMLTableColElement | HTMLTableCellElement>('[span], [colspan]')
  let [widest, tallest, reaching] = [0, 1, 0]
  for (const part of wide) if ('span' in part) widest += part.span
  for (const { cells } of table.rows) {
    let width = 0
    for (const { colSpan, rowSpan } of cells) {
      width += colSpan
      if (rowSpan !== 1) reaching += colSpan
      tallest = Math.max(tallest, rowSpan || Infinity)
    }
    widest = Math.max(widest, width)
  }
  if (Math.min(widest + reaching, widest * tallest) * table.rows.length < mostPlaces) return
  table.style.borderCollapse = 'separate'
  for (const part of wide) {
    if ('span' in part) part.span = Math.min(part.span, 100)
    else part.colSpan = Math.min(part.colSpan, 100)
  }
}

/** Each frame is a page of its own, and hundreds hold up everybody's. Further ones are links to what they would show. */
const mostFrames = 50
export const mayFrame = (count: number) => count < mostFrames

export function linkFrames(content: ParentNode, before = 0) {
  for (const [index, frame] of content.querySelectorAll('iframe').entries()) {
    if (mayFrame(before + index)) continue
    const link = document.createElement('a')
    link.textContent = link.href = frame.getAttribute('src') ?? ''
    link.target = '_blank'
    frame.replaceWith(link, ' ')
  }
}

/** A browser holds only so many films ready, those of all texts together. The others ask for their files when played. */
export function holdFilms(content: DocumentFragment) {
  for (const film of [...content.querySelectorAll('video, audio')].slice(10)) film.setAttribute('preload', 'none')
  linkFrames(content)
}
