import { AppSettings } from '@/core/settings/settings'
import type { accountPanel as AccountPanel } from '@/admin/users/accountPanel'
import { loadDetails } from '@/admin/users/accountPanel'
import { findRecords } from '@/services/people/accounts/accountForm'
import { Levels } from '@/services/people/organisation/levels'
import type { Level, LevelConfig, OrganizationalUnit } from '@/services/people/organisation/records'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'
import { Tree } from '@/services/workspaces/tree/tree'
import type { Workspace } from '@/services/workspaces/records'
import { Workspaces } from '@/services/workspaces/workspaces'

/** What the form offers, and the account's own rights: without all of them it can't be saved. */
export interface Choices {
  details: Awaited<ReturnType<typeof loadDetails>>
  workspaces: Workspace[]
  units: OrganizationalUnit[]
  levels: Level[]
  levelConfigs: LevelConfig[]
  tree: Awaited<ReturnType<typeof Tree.loadFullTree>>
  missionLevelIndex: number
}

/** A new account needs none of it. */
export async function loadChoices(panel: typeof AccountPanel): Promise<Partial<Choices>> {
  const account = panel.model
  if (!account?.id) return {}
  const [details, workspaces, units, levels, levelConfigs, tree, missionLevel] = await Promise.all([
    loadDetails(account.id),
    Workspaces.getAllPublicWorkspaces([]),
    OrganizationalUnits.getOnlyTargetable(),
    Levels.getLevels(),
    Levels.getLevelConfigs(),
    Tree.loadFullTree(),
    AppSettings.getTextConfig('MISSION_LEVEL_TEXT'),
  ])
  if (panel.model !== account) return {}
  panel.complete({ ...details.fields, employeeLevels: findRecords(account.employeeLevels, levels) })
  return {
    details,
    ...{ workspaces, units, levels, levelConfigs, tree },
    missionLevelIndex: Number(missionLevel?.value) || 0,
  }
}
