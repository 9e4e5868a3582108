import { isBlockName } from '@/presentation/html/blocks'
import type { Entry } from '@/components/ui/controls/richText/lists'
import {
  getStart,
  isList,
  isMark,
  putIn,
  setStart,
  type Box,
  type Part,
  type Slice,
} from '@/components/ui/controls/richText/reading/split'

/** Some of what is written for a block. Anew, its words have all their formats themselves, and need no mark around them. */
export interface Piece {
  html: string
  isNew?: boolean
  /** The list of an entry, and how it is counted there. */
  list?: Box
  entry?: Entry
}

const isTag = (piece: string) => piece.startsWith('<')
const isLineEnd = (tag: string) => /^<br\b/i.test(tag) || isBlockName(/\w+/.exec(tag)?.[0] ?? '')
const toPieces = (html: string) => html.match(/<[^<>]*>|[^<>\s]+/g) ?? []

/** Whether a line begins within what comes before, or goes on into what is written behind it. */
export function beginsOpen(html: string) {
  const pieces = toPieces(html)
  const start = pieces.findIndex((piece) => !isTag(piece))
  return !pieces.slice(0, start < 0 ? undefined : start).some(isLineEnd)
}
function endsOpen(html: string) {
  const pieces = toPieces(html)
  return html !== '' && !pieces.slice(pieces.findLastIndex((piece) => !isTag(piece)) + 1).some(isLineEnd)
}

const isPlain = ({ begin, name }: Box) => begin === `<${name}>`

/** Neighbours that stand in the same list, in the same marks or in neither. */
interface Run {
  html: string
  list?: Box
  /** The number of its first entry. */
  start?: number
  isFree?: boolean
}

/**
 * The text with its blocks as they are now. A box goes with the last of its lines. A mark goes on around the other ones, and
 * a list before and after what has come between its entries.
 */
export function joinParts(parts: Part[], texts: Map<Slice, Piece[]>) {
  const findBoxes = (isSought: (piece: Piece) => unknown) =>
    new Set([...texts].flatMap(([{ boxes }, pieces]) => (pieces.some(isSought) ? boxes : [])))
  const all = new Set([...texts.keys()].flatMap(({ boxes }) => boxes))
  const left = findBoxes(({ html }) => html)
  const parted = findBoxes(({ html, isNew }) => html && isNew)

  function write(part: Part, marks: Box[]): Piece[] {
    if ('source' in part) return texts.get(part) ?? [{ html: part.source }]
    if (all.has(part) && !left.has(part)) return []
    if (isList(part)) return toEntries(part)
    if (!parted.has(part)) return [{ html: part.begin + joinBeside(part.parts, []) + part.end }]
    if (isMark(part)) return [{ html: joinBeside(part.parts, [...marks, part]), isNew: true }]
    return [{ html: part.begin + joinBeside(part.parts, marks) + part.end, isNew: true }]
  }

  /** An entry that is written anew is still one of its list, which says how it counts. Blanks go with the next one. */
  function toEntries(list: Box) {
    const entries: Piece[] = []
    let blanks = ''
    for (const piece of list.parts.flatMap((part) => write(part, []))) {
      if (!piece.html) continue
      if (!piece.entry && !piece.isNew) {
        blanks += piece.html
        continue
      }
      const isOwn = piece.entry && (!piece.list || piece.list.name === list.name)
      entries.push({ ...piece, html: blanks + piece.html, ...(isOwn && { list }) })
      blanks = ''
    }
    if (entries.length) entries.at(-1)!.html += blanks
    return entries
  }

  function writeList({ begin, name, end }: Box, { html, start = 1 }: Run, isLast: boolean) {
    const tag = name === 'ol' && getStart(begin) !== start ? setStart(begin, start) : begin
    return tag + html + (end || (isLast ? '' : `</${name}>`))
  }

  function joinBeside(neighbours: Part[], marks: Box[]) {
    let [html, between, last] = ['', '', '']
    let isParted = false
    let run: Run = { html: '' }
    function endRun(next?: Run) {
      if (run.list) html += writeList(run.list, run, !next)
      else html += run.isFree || !run.html.trim() ? run.html : putIn(marks, run.html)
      html += between
      between = ''
      run = next ?? { html: '' }
    }
    function add({ html: text, list, entry, isNew = false }: Piece) {
      const isSame = list ? run.list?.name === list.name && !entry!.isFirst : !run.list && Boolean(run.isFree) === isNew
      if (!isSame) endRun({ html: '', list, start: entry?.number, isFree: isNew })
      // One that has only come now takes the tag of the stored list that it joins.
      else if (list && !run.list!.parts.length && isPlain(run.list!)) run.list = list
      run.html += between + text
      between = ''
    }
    for (const part of neighbours) {
      const pieces = write(part, marks).filter((piece) => piece.html)
      if ('source' in part && !texts.has(part)) {
        // Such as a comment.
        if (run.list) between += part.source
        else add({ html: part.source })
        continue
      }
      // Only what stood between these two kept them apart.
      if (pieces.length && isParted && endsOpen(last) && beginsOpen(pieces[0].html)) add({ html: '<br>' })
      for (const piece of pieces) {
        add(piece)
        isParted = false
      }
      isParted = !pieces.length
      last = pieces.at(-1)?.html ?? last
    }
    endRun()
    return html
  }
  return joinBeside(parts, [])
}
