import { Delta, Parchment } from 'quill/core'
import type Quill from 'quill/core'
import { align } from './align'
import { correct } from './correct'
import { beginsOpen, joinParts, type Piece } from './joinParts'
import { getEdges, getKey, group, isClosed, joinLines, type Line } from './lines'
import { isList, isMark, split, type Box, type Part, type Slice } from './split'
import { toStoredForm } from './storedForm'

/** What stands in the editor as one or more lines. */
interface Block extends Slice {
  /** As the editor has read them, and as it shows them. */
  read: Delta
  shown: Delta
  /** The lines as they stand among the others. */
  keys: string[]
  /** Of a whole list: whether it begins and ends one of the editor's. */
  edges: string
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

/** A list counts in the editor from where it does for its readers. */
function countFromStart({ source, boxes }: Slice, [first]: Line[]) {
  const list = boxes.find(isList)?.begin ?? source
  const [, start] = /^\s*<ol\b[^<>]*\sstart\s*=\s*["']?(\d+)/i.exec(list) ?? []
  if (!start || first.prev || first.parent === first.scroll) return
  const { style } = first.parent.domNode as HTMLElement
  style.counterReset = `first ${Number(start) - 1} second third`
}

/** Where each block stands among the lines, if it is still as it was. */
function findBlocks(blocks: Block[], lines: Line[], now: string[]) {
  const opened = blocks.flatMap(({ keys }) => keys)
  const places = align(opened, now)
  let [first, end] = [0, 0]
  return blocks.map(({ keys, edges, isTyped }) => {
    const starts = keys.map((_, index) => places[first + index] - index)
    first += keys.length
    const start = starts.find((place) => place >= end && keys.every((key, index) => key === now[place + index]))
    // What was typed without paragraphs can't have one beside it.
    if (start === undefined || isTyped) return -1
    if (edges && edges !== getEdges(lines.slice(start, start + keys.length))) return -1
    end = start + keys.length
    return start
  })
}

/** Lines as they are written, an entry of a list without the list. */
function toPiece(html: string): Piece {
  const [, begin, name, entry] = /^(<([ou]l)(?: start="\d+")?>)([^]*)<\/\2>$/.exec(html) ?? []
  return begin
    ? { html: entry, isNew: true, list: { name, begin, parts: [], end: `</${name}>` } }
    : { html, isNew: true }
}

/** The tag that begins a list says where it counts from, and how. The one of a checklist speaks for all its entries. */
function keepListTag(source: string, pieces: Piece[]) {
  const [first, ...others] = pieces
  const [, begin, name = ''] = /^\s*(<([ou]l)\b(?:"[^"]*"|'[^']*'|[^"'<>])*>)/i.exec(source) ?? []
  const isKept = begin && first.list?.name === name.toLowerCase() && !/data-checked/i.test(begin)
  return isKept ? [{ ...first, list: { ...first.list!, begin } }, ...others] : pieces
}

/**
 * Puts a stored text into an editor, and returns what writes it as it stands there. What nobody has changed is taken from
 * the stored text itself, so that it doesn't matter what the editor makes of it. `allowed` are the formats of pasted text.
 */
export function openText(stored: string, editor: Quill, read: (slice: Slice) => Delta[], allowed: string[]) {
  const parts = split(stored)
  const blocks: Block[] = []
  const contents: Delta[] = []
  const add = (part: Part) => {
    if ('parts' in part) return part.parts.forEach(add)
    const lines = read(part)
    const block = { read: joinLines(lines), shown: new Delta(), keys: lines.map(() => ''), edges: '', size: 0 }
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
    const edges = /^\s*<[ou]l\b/i.test(block.source) ? getEdges(lines) : ''
    countFromStart(block, lines)
    Object.assign(block, { shown: join(lines), keys: lines.map(getKey), edges, size: group(lines).length })
  }

  const isKept = (format: string) => allowed.includes(format) || editor.scroll.query(format, Parchment.Scope.BLOCK)
  /** What stays the same when lines are cut and pasted: that makes hard blanks plain, and leaves out formats of words. */
  function getName(lines: Delta) {
    const name = new Delta()
    for (const { insert, attributes = {} } of lines.ops) {
      const kept = Object.entries(attributes).filter(([format]) => isKept(format))
      name.insert(typeof insert === 'string' ? insert.replaceAll('\u00a0', ' ') : insert!, Object.fromEntries(kept))
    }
    return JSON.stringify(name.ops)
  }

  /** With other letters or formats in it, if they are all that has changed. */
  function writeCorrected(block: Block, lines: Line[]) {
    const now = join(lines)
    const source = correct(block, block.shown, now)
    if (source === undefined) return
    const wanted = block.read.compose(block.shown.diff(now))
    return wanted.diff(joinLines(read({ ...block, source }))).length() ? undefined : source
  }

  /** What lines have from their boxes, unless they say something else: they may stand in the middle, or be red. */
  function getGiven(boxes: Box[]) {
    const { ops } = boxes.length ? read({ source: 'a', boxes })[0] : new Delta()
    const { color, background } = ops[0]?.attributes ?? {}
    // On a coloured ground, only the colour that goes with it can be read.
    return { isAligned: Boolean(ops.at(-1)?.attributes?.align), isColored: Boolean(color && !background) }
  }

  return () => {
    const lines = getLines(editor, hasEnd)
    const now = lines.map(getKey)
    if (now.length === opened.length && now.every((key, index) => key === opened[index])) return stored
    if (editor.editor.isBlank()) return ''

    const starts = findBlocks(blocks, lines, now)
    // Words without a block of their own would be glued to those beside them in another place.
    const movable = blocks.filter(({ source }, index) => starts[index] < 0 && !beginsOpen(source))
    const gone = new Map(movable.map((each) => [getName(each.shown), each]))
    /** As they were stored in another place, if they look the same here. */
    function findMoved(moved: Line[], boxes: Box[]) {
      const block = gone.get(getName(join(moved)))
      const isSame = block && !block.read.diff(joinLines(read({ ...block, boxes }))).length()
      return isSame ? block.source : undefined
    }
    const write = (groups: Line[][], around: Box[] = []): Piece[] =>
      groups.map((each) => {
        const boxes = around.filter((box) => !isMark(box) && !isList(box))
        const piece = toPiece(toStoredForm(each, getGiven(boxes)))
        const moved = findMoved(each, piece.list ? [...boxes, piece.list] : boxes)
        return moved === undefined ? piece : { ...piece, html: moved }
      })

    function rewrite(block: Block, groups: Line[][]): Piece[] {
      if (!groups.length) return []
      const { source, boxes, size, isTyped, edges } = block
      const moved = findMoved(groups.flat(), boxes)
      const whole = moved ?? writeCorrected(block, groups.flat())
      if (whole !== undefined) return [{ html: whole }]
      const [own, added] = [groups.slice(0, size), groups.slice(size)]
      // An entry that is added to a whole list belongs within it.
      const isBeside = added.length && !isTyped && !(edges && getEdges(added[0]))
      const begun = isBeside ? writeCorrected(block, own.flat()) : undefined
      if (begun !== undefined) return [{ html: begun }, ...write(added, boxes)]
      return keepListTag(source, write(groups, boxes))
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
      if (last) texts.set(last, [{ html: last.source }, ...added])
      else beginning = added
    }
    const first: Slice = blocks[0] ?? { source: '', boxes: [] }
    texts.set(first, [...beginning, ...(texts.get(first) ?? [])])
    return joinParts(blocks.length ? parts : [...parts, first], texts)
  }
}
