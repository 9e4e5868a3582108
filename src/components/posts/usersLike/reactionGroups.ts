import type { ReactorEntry } from '@/services/reactions/records'

type ReactionGroup = Pick<ReactorEntry, 'rId' | 'name' | 'color' | 'icon'> & { count: number }

/** Each kind of reaction with its number, in the order in which they first occur. */
export function groupReactions(rows: ReactorEntry[]) {
  const groups = new Map<number, ReactionGroup>()
  for (const { rId, name, color, icon } of rows) {
    const group = groups.get(rId)
    if (group) group.count++
    else groups.set(rId, { rId, name, color, icon, count: 1 })
  }
  return [...groups.values()]
}
