import type { Store } from '../store'

/** A named selection of workspaces, for somebody who suggests posts. */
interface Target {
  id: number
  personId: number
  name: string
  workspace_ids: number[]
}

export const targetsOf = (store: Store) => store.collection<Target>('top_ambassador_targets')
