import { AppSettings } from '@/core/settings/settings'
import { Levels } from '@/services/people/organisation/levels'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'
import { Tree } from '@/services/workspaces/tree/tree'
import { WorkspaceLists } from '@/services/workspaces/lists'

/** What the form offers. */
export async function loadChoices() {
  const [workspaces, units, levels, levelConfigs, tree, missionLevel] = await Promise.all([
    WorkspaceLists.getAllPublicWorkspaces([]),
    OrganizationalUnits.getOnlyTargetable(),
    Levels.getLevels(),
    Levels.getLevelConfigs(),
    Tree.loadFullTree(),
    AppSettings.getTextConfig('MISSION_LEVEL_TEXT'),
  ])
  return { workspaces, units, levels, levelConfigs, tree, missionLevelIndex: Number(missionLevel?.value) || 0 }
}

export type Choices = Awaited<ReturnType<typeof loadChoices>>
