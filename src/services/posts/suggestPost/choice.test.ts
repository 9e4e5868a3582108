/*
 * Checks how ticking, choosing all and applying a saved target decide which workspaces are chosen,
 * with results read back as ids in list order.
 */
import { expect, it } from 'vitest'
import type { Workspace } from '@/services/workspaces/records'
import { chooseAll, chooseTarget, settleChoice, type Chosen } from './choice'

/**
 * An empty form is enough to make the third one exclusive.
 */
const [news, life, visits] = [{ id: 11 }, { id: 12 }, { id: 13, workspace_form: {} }] as Workspace[]
const workspaces = [news, life, visits]
const toIds = (chosen: Chosen) => workspaces.filter(({ id }) => chosen[id]).map(({ id }) => id)

it('chooses a workspace with a form alone, or any number of the others', () => {
  const withForm = settleChoice(workspaces, { 11: true, 12: true, 13: true }, visits)
  expect(toIds(withForm)).toEqual([13])
  // Ticking 12, which has no form, drops 13.
  expect(toIds(settleChoice(workspaces, { ...withForm, 12: true }, life))).toEqual([12])
  expect(toIds(settleChoice(workspaces, { 11: true, 12: false, 13: false }, life))).toEqual([11])
  expect(toIds(chooseAll(workspaces))).toEqual([11, 12])
})

it('chooses exactly what a target holds, whose ids may be texts', () => {
  // The form of 13 doesn't exclude 12 here, and the unknown 99 is ignored.
  expect(toIds(chooseTarget(workspaces, { id: 1, name: '', workspace_ids: ['12', 13, 99] }))).toEqual([12, 13])
})
