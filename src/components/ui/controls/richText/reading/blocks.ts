import { Delta } from 'quill/core'
import { isClosed, joinLines } from '@/components/ui/controls/richText/lines'
import type { Source } from '@/components/ui/controls/richText/lists'
import { getStart, isList, type Box, type Slice } from './split'

/** Some of a stored text that stands in the editor as one or more lines. */
export interface Block extends Slice {
  /** Its place among the others. */
  index: number
  /** As the editor has read the lines, and as it shows them. */
  read: Delta
  shown: Delta
  keys: string[]
  /** How many they are when each entry counts with those in it. */
  size: number
  /** Of a whole list: whether it begins and ends one of the editor's. */
  edges: string
  list?: Source
}

export const toBlock = (slice: Slice, lines: Delta[], index: number): Block =>
  Object.assign(slice, {
    isTyped: slice.isTyped && !lines.every(isClosed),
    index,
    read: joinLines(lines),
    shown: new Delta(),
    keys: lines.map(() => ''),
    size: 0,
    edges: '',
  })

/** Tells each block in which list it lies, or which one it is. */
export function findLists(blocks: Block[]) {
  const lists = new Map<Slice | Box, Source>()
  let before: Source | undefined
  for (const block of blocks) {
    const list = block.boxes.find(isList) ?? (/^\s*<[ou]l\b/i.test(block.source) ? block : undefined)
    const tag = list && ('begin' in list ? list.begin : list.source.slice(0, list.source.indexOf('>') + 1)).trim()
    if (tag && !lists.has(list)) lists.set(list, { isOrdered: /^<ol/i.test(tag), start: getStart(tag), before })
    before = block.list = list && lists.get(list)
  }
}
