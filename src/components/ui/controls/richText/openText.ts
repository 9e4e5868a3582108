import { Delta } from 'quill/core'
import type Quill from 'quill/core'
import { showGround } from './ground'
import { getContents, getEdges, getKey, group, isClosed, joinLines } from './lines'
import { showNumbers } from './lists'
import { findLists, toBlock, type Block } from './reading/blocks'
import { split, type Part, type Slice } from './reading/split'
import { arrange, type Run } from './writingBack/arrange'
import { joinParts } from './writingBack/joinParts'
import { join, writeLines } from './writingBack/writeLines'

/*
 * How a stored text becomes lines that people change, and how these are stored again. What nobody has touched is never
 * written anew: texts come from many programs, and the editor knows only some of what they hold.
 *
 * reading/      `split` cuts the text into blocks, such as a paragraph or an entry of a list. `intake` makes lines of each,
 *               and of what is pasted. What the editor has no format for stays in one piece (`kept`, `formats`).
 * typing/       what keys, clicks, the clipboard and the toolbar do to the lines. Each line keeps its block (`origins`).
 * writingBack/  `arrange` tells beside which block the lines stand now. `writeLines` takes from the stored text the blocks
 *               that are as they were, mends those of which some letters or formats have changed (`correct`), and writes
 *               all others anew (`storedForm`). `joinParts` puts them together in their boxes and lists.
 */

/** The lines without the one that is only there so that people can begin, or go on behind a table. */
function getLines(editor: Quill, hasEnd: boolean) {
  const lines = editor.getLines()
  const [before, last] = [lines.at(-2), getContents(lines.at(-1)!)]
  const isEnd = last.length() === 1 && !isClosed(last) && (!before || isClosed(getContents(before)))
  return hasEnd && isEnd ? lines.slice(0, -1) : lines
}

/** Blocks that any editor has opened, so that none takes lines of another text for its own. */
let count = 0

/**
 * Puts a stored text into an editor. Returns what writes it as it stands there, and what shows anew where its lines stand.
 * Each line knows from which block it comes: what nobody has changed is taken from the stored text itself, so that it
 * doesn't matter what the editor makes of it.
 */
export function openText(stored: string, editor: Quill, read: (slice: Slice) => Delta[]) {
  const parts = split(stored)
  const blocks: Block[] = []
  const contents: Delta[] = []
  const first = count
  const find = (origin?: string) => (origin === undefined ? undefined : blocks[Number(origin) - first])
  function add(part: Part) {
    if ('parts' in part) return part.parts.forEach(add)
    const lines = read(part)
    if (!lines.length) return
    blocks.push(toBlock(part, lines, blocks.length))
    const origin = `${count++}`
    for (const line of lines) {
      const end = line.ops.at(-1)!
      const last = {
        insert: typeof end.insert === 'string' ? '\n' : end.insert,
        attributes: { ...end.attributes, origin },
      }
      contents.push(new Delta([...line.slice(0, line.length() - 1).ops, last]))
    }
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
    Object.assign(block, { shown: join(lines), keys: lines.map(getKey), edges, size: group(lines).length })
  }
  findLists(blocks)
  if (!blocks.length) {
    const empty: Slice = { source: '', boxes: [] }
    parts.push(empty)
    blocks.push(toBlock(empty, [], 0))
  }

  function write() {
    const lines = getLines(editor, hasEnd)
    const now = lines.map(getKey)
    if (now.length === opened.length && now.every((key, index) => key === opened[index])) return stored
    if (join(lines).length() < 2 && !lines.some((line) => isClosed(line.delta()))) return ''
    const { runs, entries } = arrange(lines, blocks[0], find)
    const beside = new Map<Block, Run[]>(blocks.map((block) => [block, []]))
    for (const run of runs) beside.get(run.home)!.push(run)
    const writeBeside = writeLines(runs, entries, read)
    return joinParts(parts, new Map([...beside].map(([block, each]) => [block, writeBeside(block, each)])))
  }

  /** Shows what readers see around the lines: the numbers of entries, and the colours of boxes. */
  function showSurroundings() {
    const { runs, entries } = arrange(getLines(editor, hasEnd), blocks[0], find)
    showNumbers(entries)
    for (const { groups, home } of runs) showGround(groups.flat(), home, read)
  }
  showSurroundings()
  return { write, showSurroundings }
}
