import type { Op } from 'quill/core'

/** A mention remains as the name that it shows. */
function toText({ insert }: Op) {
  const { mention } = insert as { mention?: { value: string } }
  return mention ? `@${mention.value}` : insert
}

/** What is copied for programs that take text alone. */
export const toPlainText = (ops: Op[]) =>
  ops
    .map((op) => (typeof op.insert === 'object' && 'newLine' in op.insert ? '\n' : toText(op)))
    .filter((text) => typeof text === 'string')
    .join('')

/** Whether a browser or word processor has written on each word what it looks like on its page: the typeface is among that. */
const hasPageLook = (html: string) => /font-family|<style|\sface=/i.test(html)
/** Or so light that it is a page's ground. */
const isWhite = (color: unknown) => /^(?:white|transparent|#fff|#(?:f[\da-f]){3}|rgba\(.*, 0\))$/i.test(`${color}`)

/** The colours that most words have are those of their page. Others were chosen, but for those of links. */
export function dropPageColors(ops: Op[], html: string) {
  if (!hasPageLook(html)) return
  for (const name of ['background', 'color']) {
    const counts = new Map<unknown, number>()
    for (const { insert, attributes } of ops)
      if (typeof insert === 'string' && !attributes?.link)
        counts.set(attributes?.[name], (counts.get(attributes?.[name]) ?? 0) + insert.trim().length)
    const [common] = [...counts].sort(([, one], [, other]) => other - one)[0] ?? []
    for (const { attributes } of ops) {
      const color = attributes?.[name]
      const isOfLink = name === 'color' && attributes?.link
      // On the white of the editor, nobody could see or read it.
      const isUnseen = isWhite(color) && (name === 'background' || !attributes?.background)
      if (color === common || isOfLink || isUnseen) delete attributes?.[name]
    }
  }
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

export const hasPictures = (html: string) => /<img\b/i.test(html)

const emoji =
  /^(?:(?::[\w+-]+:)+|(?=.*[\p{Extended_Pictographic}\p{RI}\u20e3])[\p{Extended_Pictographic}\p{Emoji_Component}]+)$/u

/** Chats and mail programs draw their emoji as pictures, which not every text takes. */
export function readEmoji(page: Document) {
  for (const picture of page.querySelectorAll('img')) if (emoji.test(picture.alt)) picture.replaceWith(picture.alt)
}

/** Only pages are laid out in tables with such contents. */
const ofLayout = 'table, video, iframe, h1, h2, h3, h4, h5, h6'
const isLong = (cell: Element) =>
  cell.querySelector('br, li, p + p, div + div') !== null && cell.textContent.trim().length > 300

const isEmpty = (cell?: Element | null) => !cell || !(cell.textContent.trim() || cell.querySelector('img'))

/** The cells of each row, with a gap where one of another row or column reaches. */
function toGrid(rows: HTMLTableRowElement[]) {
  const grid: (Element | null)[][] = rows.map(() => [])
  for (const [top, { cells }] of rows.entries())
    for (const cell of cells) {
      let left = 0
      while (grid[top][left] !== undefined) left++
      for (const row of grid.slice(top, top + cell.rowSpan))
        for (let column = left; column < left + cell.colSpan; column++) row[column] = null
      grid[top][left] = cell
    }
  return grid.map((cells) => cells.slice(0, cells.findLastIndex((cell) => !isEmpty(cell)) + 1))
}

/** Whether there are words of a cell on both sides of where something begins. */
function isBetween(part: Element, cell: Element) {
  const [before, behind] = [new Range(), new Range()]
  for (const range of [before, behind]) range.selectNodeContents(cell)
  before.setEndBefore(part)
  behind.setStartBefore(part)
  return [before, behind].every((range) => `${range}`.trim())
}

/** What stands in a cell, without line ends. */
function toWords(cell: Element) {
  const parts = [...cell.querySelectorAll('br, div, li, ol, p, ul')]
  const signs = parts.map((part) => (part.matches('br, li, p + p') && isBetween(part, cell) ? ' / ' : ' '))
  for (const [index, part] of parts.entries()) part.replaceWith(signs[index], ...part.childNodes, ' ')
  return cell.childNodes
}

const plainAttributes = ['colspan', 'rowspan', 'href', 'src', 'alt']

/** A table as a piece of a text, without the look of the page or sheet that it comes from. */
function toPiece(table: HTMLTableElement) {
  table.querySelectorAll('col, colgroup').forEach((column) => column.remove())
  for (const element of [table, ...table.querySelectorAll<HTMLElement>('*')]) {
    const { fontWeight, textAlign } = element.style
    for (const { name } of [...element.attributes]) if (!plainAttributes.includes(name)) element.removeAttribute(name)
    if (/^(?:bold|[6-9]00)/.test(fontWeight)) element.style.fontWeight = 'bold'
    if (/^(?:center|right|end)$/.test(textAlign)) element.style.textAlign = textAlign
    if (element.matches('span, font') && !element.attributes.length) element.replaceWith(...element.childNodes)
  }
  const frame = document.createElement('div')
  frame.className = 'kept'
  table.replaceWith(frame)
  frame.append(table)
}

/**
 * A pasted table stays one where the editor can keep it. Elsewhere its rows become lines, as each cell would be a line of its
 * own.
 */
export function readTables(page: Document, canKeep: boolean) {
  for (const table of page.querySelectorAll('table')) {
    if (table.closest('.kept')) continue
    const grid = toGrid([...table.rows])
    const cells = grid.flat().filter((cell) => cell !== null)
    const isTable = grid.filter(({ length }) => length > 1).length > 1
    if (table.querySelector(ofLayout) || (!(canKeep && isTable) && cells.some(isLong))) {
      for (const cell of table.querySelectorAll('th')) {
        const line = document.createElement('div')
        line.append(...cell.childNodes)
        cell.append(line)
      }
    } else if (canKeep && isTable) toPiece(table)
    else
      table.replaceWith(
        ...[...(table.caption ? [[table.caption]] : []), ...grid.filter(({ length }) => length)].map((row) => {
          const line = document.createElement('p')
          for (const [index, cell] of row.entries()) line.append(index ? ' | ' : '', ...(cell ? toWords(cell) : []))
          return line
        }),
      )
  }
}
