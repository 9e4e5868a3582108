const isFixed = (cell: Element) => getComputedStyle(cell).position === 'sticky'

/** Columns that stay in view cover the others: what takes the focus comes out beside them. Hears of it from the scroller. */
export function makeRoom({ target, currentTarget }: FocusEvent) {
  const cell = (target as Element).closest('td, th')
  const cells = [...(cell?.parentElement?.children ?? [])] as HTMLElement[]
  const index = cells.indexOf(cell as HTMLElement)
  const widthOf = (covering: HTMLElement[]) =>
    cell && !isFixed(cell) ? covering.filter(isFixed).reduce((sum, { offsetWidth }) => sum + offsetWidth, 0) : 0
  const [start, end] = [cells.slice(0, index), cells.slice(index + 1)].map(widthOf)
  ;(currentTarget as HTMLElement).style.scrollPaddingInline = `${start}px ${end}px`
}
