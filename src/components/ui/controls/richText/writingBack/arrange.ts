import { getFormats, getOrigins, group, isClosed, type Line } from '@/components/ui/controls/richText/lines'
import { countEntries } from '@/components/ui/controls/richText/lists'
import type { Block } from '@/components/ui/controls/richText/reading/blocks'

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
