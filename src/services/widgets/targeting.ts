import type { PickedItem } from './settings/records'

const holds = (items: PickedItem[], ids: number[]) => items.some(({ value }) => ids.includes(Number(value)))

/**
 * Whether somebody in these groups can see an entry. Excluded groups take precedence, and people without a group see
 * everything.
 */
export function isTargeted(groups: number[], targets: PickedItem[] = [], excluded: PickedItem[] = []) {
  if (!groups.length) return true
  if (holds(excluded, groups)) return false
  return !targets.length || holds(targets, groups)
}
