import { isBlockName } from '@/presentation/html/blocks'
import { isList, isMark, putIn, type Box, type Part, type Slice } from './split'

/** Some of what is written for a block. Anew, its words have all their formats themselves, and need no mark around them. */
export interface Piece {
  html: string
  isNew?: boolean
  /** The list of an entry. */
  list?: Box
}

/** Whether a line goes on into what is written behind it, or begins within what comes before. */
const endsOpen = (html: string) => html !== '' && !isLineEnd(/<\/?([a-z]\w*)\b[^<>]*>\s*$/i.exec(html)?.[1])
export const beginsOpen = (html: string) => !isLineEnd(/^\s*<([a-z]\w*)/i.exec(html)?.[1])
const isLineEnd = (name = '') => name.toLowerCase() === 'br' || isBlockName(name)

const isPlain = ({ begin, name }: Box) => begin === `<${name}>`

/** Neighbours that stand in the same list, in the same marks or in neither. */
interface Run {
  html: string
  list?: Box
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
  const begun = new Set<Box>()

  function toPieces(part: Part, marks: Box[]): Piece[] {
    if ('source' in part) return texts.get(part) ?? [{ html: part.source }]
    if (all.has(part) && !left.has(part)) return []
    if (isList(part)) {
      // An entry that is written anew is still one of its list, which says where it counts from.
      const isOwn = ({ isNew, list }: Piece) => !isNew || (list?.name === part.name && isPlain(list))
      const pieces = part.parts.flatMap((each) => toPieces(each, []))
      return pieces.map((piece) => (isOwn(piece) ? { ...piece, list: part } : piece))
    }
    if (!parted.has(part)) return [{ html: part.begin + joinBeside(part.parts, []) + part.end }]
    if (isMark(part)) return [{ html: joinBeside(part.parts, [...marks, part]), isNew: true }]
    return [{ html: part.begin + joinBeside(part.parts, marks) + part.end, isNew: true }]
  }

  function writeList(list: Box, entries: string, isLast: boolean) {
    if (!entries.trim()) return entries
    const begin = begun.has(list) ? list.begin.replace(/\sstart\s*=\s*(?:"[^"]*"|'[^']*'|[^\s>]+)/i, '') : list.begin
    begun.add(list)
    return begin + entries + (list.end || (isLast ? '' : `</${list.name}>`))
  }

  function joinBeside(neighbours: Part[], marks: Box[]) {
    let [html, between, last] = ['', '', '']
    let [isParted, wasNew] = [false, false]
    let run: Run = { html: '' }
    function endRun(next?: Run) {
      if (run.list) html += writeList(run.list, run.html, !next)
      else html += run.isFree || !run.html.trim() ? run.html : putIn(marks, run.html)
      html += between
      between = ''
      run = next ?? { html: '' }
    }
    function add({ html: text, list, isNew = false }: Piece) {
      const isSame = list
        ? run.list?.name === list.name && (run.list === list || isNew || wasNew || isParted)
        : !run.list && Boolean(run.isFree) === isNew
      if (!isSame) endRun({ html: '', list, isFree: isNew })
      // One that has only come now takes the tag of the stored list that it joins.
      else if (list && !run.list!.parts.length && isPlain(run.list!)) run.list = list
      run.html += between + text
      between = ''
      wasNew = isNew
    }
    for (const part of neighbours) {
      const pieces = toPieces(part, marks).filter((piece) => piece.html)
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
