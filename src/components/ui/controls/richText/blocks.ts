import { Delta } from 'quill/core'
import { getFormats, getOrigins, group, isClosed, type Line } from './lines'
import { countEntries, type Source } from './lists'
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
    read: lines.reduce((all, line) => all.concat(line), new Delta()),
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

/** Lines in a row that come from the same block, and the one beside which they stand now. */
export interface Run {
  block?: Block
  home: Block
  /** An entry of a list with those in it, or one line. */
  groups: Line[][]
}

/** Tells where the lines stand, and how their lists count. Those that don't know it go with the one before. */
export function arrange(lines: Line[], first: Block, find: (origin?: string) => Block | undefined) {
  const runs: Run[] = []
  const known = lines.map(getOrigins).find(({ origin, home }) => find(home ?? origin)) ?? {}
  let home = find(known.home ?? known.origin) ?? first
  let block = find(known.origin)
  for (const each of group(lines)) {
    const marks = getOrigins(each[0])
    const beside = find(marks.home ?? marks.origin)
    if (beside) block = find(marks.origin)
    if (beside && beside.index > home.index) home = beside
    const last = runs.at(-1)
    if (last?.home === home && last.block === block) last.groups.push(each)
    else runs.push({ block, home, groups: [each] })
  }
  const lists = new Map(runs.flatMap((run) => run.groups.map(([line]) => [line, run.home.list])))
  const isEntry = (line: Line) => getFormats(line).list || (lists.get(line) && isClosed(line.delta()))
  const entries = [...lists.keys()].filter(isEntry)
  return { runs, entries: countEntries(entries, (line) => lists.get(line)) }
}
