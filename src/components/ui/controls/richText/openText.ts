import { Delta } from 'quill/core'
import type Quill from 'quill/core'
import { isBlockName } from '@/presentation/html/blocks'
import { align } from './align'
import { correct } from './correct'
import { getKey, group, isClosed, joinLines, type Line } from './lines'
import { isMark, putIn, split, type Box, type Part, type Slice } from './split'
import { toStoredForm } from './storedForm'

/** What stands in the editor as one or more lines. */
interface Block extends Slice {
  /** As the editor has read them, and as it shows them. */
  read: Delta
  shown: Delta
  /** The lines as they stand among the others. */
  keys: string[]
  /** How many they are when each list counts as one. */
  size: number
}

const join = (lines: Line[]) => joinLines(lines.map((line) => line.delta()))

/** The lines without the one that is only there so that people can begin, or go on behind a table. */
function getLines(editor: Quill, hasEnd: boolean) {
  const lines = editor.getLines()
  const [before, last] = [lines.at(-2), lines.at(-1)!.delta()]
  const isEnd = last.length() === 1 && !isClosed(last) && (!before || isClosed(before.delta()))
  return hasEnd && isEnd ? lines.slice(0, -1) : lines
}

/** Where each block stands among the lines, if it is still as it was. */
function findBlocks(blocks: Block[], now: string[]) {
  const opened = blocks.flatMap(({ keys }) => keys)
  const places = align(opened, now)
  let [first, end] = [0, 0]
  return blocks.map(({ keys, isTyped }) => {
    const starts = keys.map((_, index) => places[first + index] - index)
    first += keys.length
    const start = starts.find((place) => place >= end && keys.every((key, index) => key === now[place + index]))
    // What was typed without paragraphs can't have one beside it.
    if (start === undefined || isTyped) return -1
    end = start + keys.length
    return start
  })
}

/** The tag that begins a list says where it counts from, and how. The one of a checklist speaks for all its entries. */
function keepListTag(source: string, written: string) {
  const [, tag, name = ''] = /^\s*(<([ou]l)\b(?:"[^"]*"|'[^']*'|[^"'<>])*>)/i.exec(source) ?? []
  return tag && written.startsWith(`<${name.toLowerCase()}>`) && !/data-checked/i.test(tag)
    ? written.replace(/^<..>/, () => tag)
    : written
}

/** Whether a line goes on into what is written behind it, or begins within what comes before. */
const endsOpen = (html: string) => html !== '' && !isLineEnd(/<\/?([a-z]\w*)\b[^<>]*>\s*$/i.exec(html)?.[1])
const beginsOpen = (html: string) => !isLineEnd(/^\s*<([a-z]\w*)/i.exec(html)?.[1])
const isLineEnd = (name = '') => name.toLowerCase() === 'br' || isBlockName(name)

/** Some of what is written for a block. Anew, its words have all their formats themselves, and need no mark around them. */
interface Piece {
  html: string
  isNew?: boolean
}

/** The text with its blocks as they are now. A box goes with the last of its lines, and a mark on around the other ones. */
function joinParts(parts: Part[], texts: Map<Slice, Piece[]>) {
  const findBoxes = (isSought: (piece: Piece) => unknown) =>
    new Set([...texts].flatMap(([{ boxes }, pieces]) => (pieces.some(isSought) ? boxes : [])))
  const all = new Set([...texts.keys()].flatMap(({ boxes }) => boxes))
  const left = findBoxes(({ html }) => html)
  const parted = findBoxes(({ html, isNew }) => html && isNew)

  function toPieces(part: Part, marks: Box[]): Piece[] {
    if ('source' in part) return texts.get(part) ?? [{ html: part.source }]
    if (all.has(part) && !left.has(part)) return []
    if (!parted.has(part)) return [{ html: part.begin + joinBeside(part.parts, []) + part.end }]
    if (isMark(part)) return [{ html: joinBeside(part.parts, [...marks, part]), isNew: true }]
    return [{ html: part.begin + joinBeside(part.parts, marks) + part.end, isNew: true }]
  }
  function joinBeside(neighbours: Part[], marks: Box[]) {
    let [html, marked, last, isParted] = ['', '', '', false]
    const endMarks = () => {
      html += marked.trim() ? putIn(marks, marked) : marked
      marked = ''
    }
    for (const part of neighbours) {
      const pieces = toPieces(part, marks).filter((piece) => piece.html)
      const isShown = !('source' in part) || texts.has(part) // unlike a comment
      // Only what stood between these two kept them apart.
      if (isShown && pieces.length && isParted && endsOpen(last) && beginsOpen(pieces[0].html)) marked += '<br>'
      for (const piece of pieces) {
        if (piece.isNew) endMarks()
        if (piece.isNew) html += piece.html
        else marked += piece.html
      }
      if (!isShown) continue
      isParted = !pieces.length
      last = pieces.at(-1)?.html ?? last
    }
    endMarks()
    return html
  }
  return joinBeside(parts, [])
}

/**
 * Puts a stored text into an editor, and returns what writes it as it stands there. What nobody has changed is taken from
 * the stored text itself, so that it doesn't matter what the editor makes of it.
 */
export function openText(stored: string, editor: Quill, read: (slice: Slice) => Delta[]) {
  const parts = split(stored)
  const blocks: Block[] = []
  const contents: Delta[] = []
  const add = (part: Part) => {
    if ('parts' in part) return part.parts.forEach(add)
    const lines = read(part)
    const block = { read: joinLines(lines), shown: new Delta(), keys: lines.map(() => ''), size: 0 }
    if (lines.length) blocks.push(Object.assign(part, block))
    contents.push(...lines)
  }
  parts.forEach(add)

  const hasEnd = !contents.length || isClosed(contents.at(-1)!)
  editor.setContents(joinLines(contents), 'silent')
  if (contents.length && hasEnd) editor.insertText(editor.getLength(), '\n', 'silent')
  const drawn = getLines(editor, hasEnd)
  const opened = drawn.map(getKey)
  for (const block of blocks) {
    const lines = drawn.splice(0, block.keys.length)
    Object.assign(block, { shown: join(lines), keys: lines.map(getKey), size: group(lines).length })
  }

  /** With other letters in it, if they are all that has changed. */
  function writeCorrected(block: Block, lines: Line[]) {
    const now = join(lines)
    const source = correct(block, block.shown, now)
    if (source === undefined) return
    const wanted = block.read.compose(block.shown.diff(now))
    return wanted.diff(joinLines(read({ ...block, source }))).length() ? undefined : source
  }

  /** Whether lines stand in the middle, say, because their boxes do. */
  const isAligned = (boxes: Box[]) =>
    boxes.length > 0 && Boolean(read({ source: 'a', boxes })[0].ops.at(-1)!.attributes?.align)

  return () => {
    const lines = getLines(editor, hasEnd)
    const now = lines.map(getKey)
    if (now.length === opened.length && now.every((key, index) => key === opened[index])) return stored
    if (editor.editor.isBlank()) return ''

    const starts = findBlocks(blocks, now)
    // The clipboard makes hard blanks plain.
    const getName = (keys: string[]) => keys.join().replaceAll('\u00a0', ' ')
    const gone = new Map(blocks.filter((_, index) => starts[index] < 0).map((each) => [getName(each.keys), each]))
    /** As they were stored in another place, if they look the same here. */
    function findMoved(moved: Line[], boxes: Box[]) {
      const block = gone.get(getName(moved.map(getKey)))
      const isSame = block && !block.read.diff(joinLines(read({ ...block, boxes }))).length()
      return isSame ? block.source : undefined
    }
    function write(groups: Line[][], around: Box[] = []): Piece {
      const boxes = around.filter((box) => !isMark(box))
      const texts = groups.map((each) => findMoved(each, boxes) ?? toStoredForm(each, isAligned(boxes)))
      return { html: texts.join(''), isNew: true }
    }

    function rewrite(block: Block, groups: Line[][]): Piece[] {
      if (!groups.length) return []
      const { source, boxes, size, isTyped } = block
      const moved = findMoved(groups.flat(), boxes)
      const whole = moved ?? writeCorrected(block, groups.flat())
      if (whole !== undefined) return [{ html: whole }]
      const [own, added] = [groups.slice(0, size), groups.slice(size)]
      const begun = added.length && !isTyped ? writeCorrected(block, own.flat()) : undefined
      if (begun !== undefined) return [{ html: begun }, write(added, boxes)]
      return [{ html: keepListTag(source, write(groups, boxes).html), isNew: true }]
    }

    const texts = new Map<Slice, Piece[]>()
    let beginning: Piece[] = []
    const stayed = [...starts.keys()].filter((index) => starts[index] >= 0)
    // What stands between two blocks that have stayed belongs to those between them that have changed, in their order.
    for (const [turn, next] of [...stayed, blocks.length].entries()) {
      const index = turn ? stayed[turn - 1] : -1
      const last = turn ? blocks[index] : undefined
      const groups = group(lines.slice(last ? starts[index] + last.keys.length : 0, starts[next]))
      const changed = blocks.slice(index + 1, next)
      for (const block of changed)
        texts.set(block, rewrite(block, groups.splice(0, block === changed.at(-1) ? Infinity : block.size)))
      const added = write(groups, (last ?? blocks[0])?.boxes)
      if (last) texts.set(last, [{ html: last.source }, added])
      else beginning = [added]
    }
    if (!blocks.length) return stored + beginning.map(({ html }) => html).join('')
    texts.set(blocks[0], [...beginning, ...texts.get(blocks[0])!])
    return joinParts(parts, texts)
  }
}
