import type { Workspace } from '@/services/workspaces/records'
import type { TopAmbassadorTarget } from './records'

/** Whether a workspace is chosen, by its id. */
export type Chosen = Record<number, boolean>

/** A workspace with a form needs its own answers, so it can only be chosen alone. */
const hasForm = ({ workspace_form }: Workspace) => Boolean(workspace_form)

const choose = (workspaces: Workspace[], isMeant: (workspace: Workspace) => boolean): Chosen =>
  Object.fromEntries(workspaces.map((workspace) => [workspace.id, isMeant(workspace)]))

export const chooseAll = (workspaces: Workspace[]) => choose(workspaces, (each) => !hasForm(each))

/** Chooses the workspaces of a saved target. They have been checked when it was saved. */
export function chooseTarget(workspaces: Workspace[], { workspace_ids = [] }: TopAmbassadorTarget) {
  const ids = workspace_ids.map(Number)
  return choose(workspaces, ({ id }) => ids.includes(Number(id)))
}

/** The choice after a workspace was ticked or unticked. */
export function settleChoice(workspaces: Workspace[], chosen: Chosen, changed: Workspace) {
  const isAlone = chosen[changed.id] && hasForm(changed)
  return choose(workspaces, (each) => (isAlone ? each === changed : Boolean(chosen[each.id]) && !hasForm(each)))
}
