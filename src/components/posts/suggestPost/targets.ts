/*
 * Supplies blank targets and the list of existing ones, which starts loading as it is created.
 */
import { Init } from '@/core/start/init'
import type { TopAmbassadorTarget } from '@/services/posts/suggestPost/records'
import { TopAmbassador } from '@/services/posts/suggestPost/suggestPost'
import type { Workspace } from '@/services/workspaces/records'
import { createList } from './list'

export const makeTarget = () => ({ name: '', workspaces: [] as Workspace[] })
export type NewTarget = ReturnType<typeof makeTarget>

/** The targets as they are now, each time that they show. */
export function loadTargets() {
  // In `lessXhrMode` the list becomes ready and empty without a request; `async` turns that plain
  // array into the promise `createList` expects.
  const targets = createList<TopAmbassadorTarget>(async () => (Init.lessXhrMode ? [] : TopAmbassador.getTargets()))
  targets.load()
  return targets
}
