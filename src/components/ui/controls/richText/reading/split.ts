import { isBlockName } from '@/presentation/html/blocks'
import { order, type OpenElement } from '@/presentation/html/order'

/** Some of a stored text as it was written: a paragraph, a list, a table, or what stands between them. */
export interface Slice {
  source: string
  /** The boxes in which it lies. */
  boxes: Box[]
  /** Typed without any paragraph: its line breaks count. */
  isTyped?: boolean
}

/** An element that merely holds others, such as one around the whole text. */
export interface Box {
  name: string
  begin: string
  parts: Part[]
  end: string
}

export type Part = Slice | Box

export const getTags = (boxes: Box[]) => boxes.map(({ begin }) => begin).join('')

/** Whether a box only gives its words a format, such as bold paragraphs. */
export const isMark = ({ name }: Box) =>
  /^(?:a|b|big|cite|code|del|dfn|em|font|i|ins|kbd|mark|s|samp|small|span|strike|strong|su[bp]|tt|u|var)$/.test(name)

export const isList = ({ name }: { name: string }) => /^[ou]l$/.test(name)

/** Where a list counts from, as its tag says it. */
export const getStart = (tag: string) => Number(/\sstart\s*=\s*["']?(-?\d+)/i.exec(tag)?.[1] ?? 1)

export function setStart(tag: string, start: number) {
  const without = tag.replace(/\sstart\s*=\s*(?:"[^"]*"|'[^']*'|[^\s>]+)/i, '')
  return start === 1 ? without : without.replace(/>$/, ` start="${start}">`)
}

export const putIn = (boxes: Box[], html: string) =>
  boxes.reduceRight((inner, { name, begin, end }) => begin + inner + (end || `</${name}>`), html)

interface Element {
  name: string
  start: number
  /** Between its own tags. */
  inner: [start: number, end: number]
  end: number
  open?: OpenElement
  /** The blocks in it, and what holds blocks. */
  parts: Element[]
}

/** Nobody sees more boxes around a text, and a browser can't go through thousands. */
const mostBoxes = 100

/** What belongs together, whatever it holds. */
const isWhole = /^(audio|blockquote|caption|d[dlt]|details|fig.*|h\d|li|object|p|pre|summary|t.+|video)$/

/** The blocks of a text. One ends only where all that was opened in it has ended, so that it can be read for itself. */
function outline(html: string) {
  const whole: Element = { name: '', start: 0, inner: [0, 0], end: 0, parts: [] }
  const open = [whole]
  const finish = (count: number, innerEnd: number, end: number) => {
    while (open.length > count) {
      const ended = open.pop()!
      ended.inner[1] = innerEnd
      ended.end = end
      if (ended.parts.length || isBlockName(ended.name)) open.at(-1)?.parts.push(ended)
    }
  }
  order(html, false, ({ name, isEnd, start, end }, now) => {
    let count = Math.min(open.length, now.length)
    while (count > 1 && open[count - 1].open !== now[count - 1]) count--
    finish(count, start, isEnd ? end : start)
    const element: Element = { name, start, inner: [end, end], end, parts: [] }
    if (now.length > count) open.push({ ...element, open: now[count] })
    else if (name === 'hr') open.at(-1)!.parts.push(element)
  })
  finish(0, html.length, html.length)
  return whole
}

const comments = /<!--[^]*?-->/g

/** Splits a text into parts that are the whole text again when they are joined. */
export function split(html: string) {
  /** A list whose entries can be read one by one. */
  function hasEntries({ start: begin, inner: [start, innerEnd], parts }: Element, boxes: Box[]) {
    const starts = parts.map((part) => part.start)
    const isEmpty = [start, ...parts.map((part) => part.end)].every(
      (end, index) =>
        !html
          .slice(end, starts[index] ?? innerEnd)
          .replace(comments, '')
          .trim(),
    )
    // The tag of a checklist speaks for all its entries. Where indents say what lies in another entry, so do those around it.
    const isPlain =
      isEmpty &&
      !/data-checked/i.test(html.slice(begin, start)) &&
      !/<li\b[^<>]*ql-indent/i.test(html.slice(start, innerEnd))
    return isPlain && parts.every(({ name }) => name === 'li') && !boxes.some((box) => isMark(box) || isList(box))
  }
  function cut({ inner: [start, innerEnd], parts }: Element, boxes: Box[]) {
    const cuts: Part[] = []
    let index = start
    const add = (end: number) => {
      if (end > index) cuts.push({ source: html.slice(index, end), boxes })
      index = end
    }
    for (const part of parts) {
      const end = Math.min(part.end, innerEnd)
      add(part.start)
      // Once a mark has ended before what lies in it, it has no name any more.
      const isOne = isList(part) ? !hasEntries(part, boxes) : isWhole.test(part.name)
      if (!part.parts.length || !part.open?.name || isOne || boxes.length >= mostBoxes) add(end)
      else {
        const [begin, last] = [html.slice(index, part.inner[0]), html.slice(part.inner[1], end)]
        const box: Box = { name: part.name, begin, parts: [], end: last }
        box.parts = cut(part, [...boxes, box])
        cuts.push(box)
        index = end
      }
    }
    add(innerEnd)
    return cuts
  }
  const whole = outline(html)
  return whole.parts.length ? cut(whole, []) : [{ source: html, boxes: [], isTyped: true }]
}
