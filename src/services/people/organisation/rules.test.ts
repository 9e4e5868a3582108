/*
 * Checks how organisation rules turn into form data: levels grouped by dimension, rights by
 * workspace id. The fixtures mix text and numeric ids, because the code compares them through
 * `Number`.
 */
import { expect, it } from 'vitest'
import type { Workspace } from '@/services/workspaces/records'
import type { LevelRight } from './records'
import { getFreeIndexes, groupByIndex, toRuleForm } from './rules'

const levels = [
  { id: 8, name: 'Nantes', index: 3 },
  { id: 4, name: 'Ouest', index: 1 },
  { id: 9, name: 'Rennes', index: 3 },
]

it('offers only the dimensions that nobody has named', () => {
  // The highest index in use is 3, so the candidates are 1, 2 and 3, and the named 2 drops out.
  // Without levels the highest is 0 and nothing is offered.
  expect(getFreeIndexes(levels, [{ id: 1, index: 2, name: 'Magasin' }])).toEqual([1, 3])
  expect(getFreeIndexes([], [])).toEqual([])
})

it('opens a rule with its levels and rights, whatever a server leaves out or sends as text', () => {
  const rule = {
    id: 1,
    levels: ['9', '4', '77'],
    level_right_workspaces: [{ workspace: { id: '2' }, is_readable: 1 }],
  } as unknown as LevelRight
  const form = toRuleForm(rule, levels, [{ id: 2 }, { id: 5 }] as Workspace[])
  // Level '77' matches no known level and disappears without an error.
  expect(form.levelsId).toEqual({ 1: [{ id: 4, name: 'Ouest' }], 3: [{ id: 9, name: 'Rennes' }] })
  const none = { is_admin: false, is_half_readable: false, is_readable: false, is_writable: false }
  expect(form.level_rights_update).toEqual({ 2: { ...none, is_readable: true }, 5: none })
  expect(groupByIndex(levels).map(([index]) => index)).toEqual([1, 3])
  const empty = { id: 2, levels: null, level_right_workspaces: null } as unknown as LevelRight
  expect(toRuleForm(empty, levels, [])).toMatchObject({ levelsId: {}, level_rights_update: {} })
})
