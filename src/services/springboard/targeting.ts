import type { PickedItem } from './widgets/records'

const holds = (items: PickedItem[], ids: number[]) => items.some(({ value }) => ids.includes(Number(value)))

/** Whether an entry is meant for somebody in these groups. An excluded group wins; who is in no group sees everything. */
export function isTargeted(groups: number[], targets: PickedItem[] = [], excluded: PickedItem[] = []) {
  if (!groups.length) return true
  if (holds(excluded, groups)) return false
  return !targets.length || holds(targets, groups)
}
