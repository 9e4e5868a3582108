/*
 * Fetches side by side the lists that the account form chooses from, and returns them together
 * with the full tree and a numeric mission level.
 */
import { AppSettings } from '@/core/settings/settings'
import { Levels } from '@/services/people/organisation/levels'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'
import { Tree } from '@/services/workspaces/tree/tree'
import { WorkspaceLists } from '@/services/workspaces/lists'

/** What the form offers. */
export async function loadChoices() {
  // The names follow the order of the requests, so both lists must change together. If one request
  // fails, the whole call rejects.
  const [workspaces, units, allUnits, levels, levelConfigs, tree, missionLevel] = await Promise.all([
    WorkspaceLists.getAllPublicWorkspaces([]),
    OrganizationalUnits.getOnlyTargetable(),
    OrganizationalUnits.getAll(),
    Levels.getLevels(),
    Levels.getLevelConfigs(),
    Tree.loadFullTree(),
    AppSettings.getTextConfig('MISSION_LEVEL_TEXT'),
  ])
  // Somebody may still be confined to what can't be chosen any more, such as secret data feeds.
  const allWorkspaces = Tree.getOnlyWorkspace(tree).map(({ workspace_data }) => workspace_data.workspace)
  // A setting that is missing or isn't a number counts as 0.
  const missionLevelIndex = Number(missionLevel?.value) || 0
  return { workspaces, allWorkspaces, units, allUnits, levels, levelConfigs, tree, missionLevelIndex }
}

/**
 * Derived from what is returned, so a list added there is known here too.
 */
export type Choices = Awaited<ReturnType<typeof loadChoices>>
