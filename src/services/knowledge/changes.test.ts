/*
 * Checks that one person's edits to a binder can be stored as JSON and merged into a newer
 * version.
 */
import { expect, it } from 'vitest'
import { applyChanges, findChanges } from './changes'

it('carries what one person has changed into what others have made of the record since', () => {
  const binder = (title: string, content: string, resources: object[]) => ({ title, content, resources })
  const link = (id: number, label: string, position = id) => ({ id, label, position })
  const before = binder('Vitrines', 'Avant', [link(1, 'A'), link(2, 'B'), link(3, 'C')])
  const own = binder('Nos vitrines', 'Avant', [{ ...link(1, 'A'), edit: true }, link(2, 'B bis'), { label: 'Neuf' }])
  const now = binder('Vitrines', 'Après', [link(1, 'A bis'), link(2, 'B', 9), link(3, 'C'), link(4, 'D')])
  const changes = findChanges(before, own)!
  // Link 2 takes the own label but keeps the new position 9, the removed link 3 goes, and link 4
  // from others stays. The entry without an id is added last.
  expect(applyChanges(now, JSON.parse(JSON.stringify(changes)))).toEqual(
    binder('Nos vitrines', 'Après', [link(1, 'A bis'), link(2, 'B bis', 9), link(4, 'D'), { label: 'Neuf' }]),
  )
  expect(findChanges(before, { ...before, resources: before.resources.map((each) => ({ ...each, edit: true })) })).toBe(
    null,
  )
})
