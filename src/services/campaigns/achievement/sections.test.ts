/*
 * Checks with four badges how `getSections` divides and orders them.
 */
import { expect, it } from 'vitest'
import type { UserBadge } from './records'
import { getSections } from './sections'

it('lists each badge wherever it belongs, by category first', () => {
  const progress_result = { result: 40, count: 2, total: 5 }
  const badges = [
    { id: 1, unlocked: true, unlockable: true, progress_result, category: { position: 2 }, position: 1 },
    { id: 2, unlocked: true, category: { position: 1 }, position: 9 },
    { id: 3, unlockable: true },
    { id: 4, unlockable: false },
  ] as UserBadge[]
  // Badge 2 precedes badge 1 because category 1 outranks its own position 9. Badge 1 fits two
  // sections, badge 4 none.
  expect(getSections(badges).map((section) => section.badges.map(({ id }) => id))).toEqual([[2, 1], [1], [3]])
})
