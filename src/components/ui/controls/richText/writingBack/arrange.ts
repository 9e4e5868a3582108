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
  const groups = group(lines)
  const marksOf = (each?: Line[]) => (each ? getOrigins(each[0]) : {})
  /** Somebody has moved it, and put it back between the lines that were around it. */
  function isBack(turn: number) {
    const { origin, home: put } = marksOf(groups[turn])
    const [before, next] = [marksOf(groups[turn - 1]), marksOf(groups[turn + 1])]
    const [own, last, coming] = [origin, before.home ?? before.origin, next.home ?? next.origin].map(find)
    const isAlone = ![before.origin, next.origin].includes(origin)
    return put && own && isAlone && (last?.index ?? -1) < own.index && own.index < (coming?.index ?? Infinity)
  }
  for (const [turn, each] of groups.entries()) {
    const marks = marksOf(each)
    const beside = find(isBack(turn) ? marks.origin : (marks.home ?? marks.origin))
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
