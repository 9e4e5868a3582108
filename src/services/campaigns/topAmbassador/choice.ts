import type { Workspace } from '@/services/workspaces/records'
import type { TopAmbassadorTarget } from './records'

/** By the id of the workspace. */
export type Chosen = Record<number, boolean>

/** A form asks for answers of its own: its workspace is chosen alone. */
const hasForm = ({ workspace_form }: Workspace) => Boolean(workspace_form)

const choose = (workspaces: Workspace[], isMeant: (workspace: Workspace) => boolean): Chosen =>
  Object.fromEntries(workspaces.map((workspace) => [workspace.id, isMeant(workspace)]))

export const chooseAll = (workspaces: Workspace[]) => choose(workspaces, (each) => !hasForm(each))

/** Whoever has saved a target has settled what goes together. */
export function chooseTarget(workspaces: Workspace[], { workspace_ids = [] }: TopAmbassadorTarget) {
  const ids = workspace_ids.map(Number)
  return choose(workspaces, ({ id }) => ids.includes(Number(id)))
}

/** What stays chosen once a workspace has been ticked, or no longer is. */
export function settleChoice(workspaces: Workspace[], chosen: Chosen, changed: Workspace) {
  const isAlone = chosen[changed.id] && hasForm(changed)
  return choose(workspaces, (each) => (isAlone ? each === changed : Boolean(chosen[each.id]) && !hasForm(each)))
}
