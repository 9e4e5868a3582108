import { Levels } from '@/services/people/organisation/levels'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'

/** The rights in data feeds that come with some levels, by their ids. */
export async function loadRightsBy(levels: number[]) {
  const rules = levels.length ? await Levels.getAdminLevelRights() : []
  return rules
    .filter((rule) => rule.enable && rule.levels.some((id) => levels.includes(Number(id))))
    .flatMap((rule) => rule.level_right_workspaces.map(({ workspace, ...right }) => ({ ...right, id: workspace.id })))
}

/** The user groups that come with them. */
export async function loadGroupsBy(levels: number[]) {
  const groups = levels.length ? await OrganizationalUnits.getAll() : []
  return groups.filter(({ levels_target }) => levels_target?.some((id) => levels.includes(Number(id))))
}
