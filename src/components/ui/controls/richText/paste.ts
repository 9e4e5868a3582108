import type { Op } from 'quill/core'

/** A mention remains as the name that it shows. */
function toText({ insert }: Op) {
  const { mention } = insert as { mention?: { value: string } }
  return mention ? `@${mention.value}` : insert
}

/** What remains of pasted pieces: text, with the allowed formats only. */
export function keepFormats(ops: Op[], allowed: string[]): Op[] {
  const isAllowed = (name: string) => allowed.includes(name)
  return ops
    .map((op) => ({ insert: toText(op), attributes: op.attributes ?? {} }))
    .filter(({ insert }) => typeof insert === 'string' || Object.keys(insert ?? {}).some(isAllowed))
    .map(({ insert, attributes }) => {
      const kept = Object.entries(attributes).filter(([name]) => isAllowed(name))
      return kept.length ? { insert, attributes: Object.fromEntries(kept) } : { insert }
    })
}

/** What stands in a cell of a page's layout, not in one of a list of figures or names. */
const isWide = (cell: Element) =>
  cell.querySelector('table, ul, ol, img, video, iframe, h1, h2, h3, h4, h5, h6, p + p, div + div') !== null

/** Rows of pasted tables become lines: the editor has no tables, and each cell would be a line of its own. */
export function joinCells(page: Document) {
  for (const table of page.querySelectorAll('table')) {
    const rows = [...table.rows]
    if (table.closest('.kept') || rows.some(({ cells }) => [...cells].some(isWide))) continue
    const lines = [...(table.caption ? [[table.caption]] : []), ...rows.map(({ cells }) => [...cells])].map((cells) => {
      const line = document.createElement('p')
      for (const cell of cells) {
        cell.querySelectorAll('p, div').forEach((box) => box.replaceWith(' ', ...box.childNodes, ' '))
        line.append(...(line.hasChildNodes() ? [' | '] : []), ...cell.childNodes)
      }
      return line
    })
    table.replaceWith(...lines)
  }
}
