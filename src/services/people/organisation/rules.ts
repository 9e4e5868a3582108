import type { Workspace } from '@/services/workspaces/records'
import type { Level, LevelConfig, LevelRight, LevelRightForm, WorkspaceRights } from './records'

/** The rights that a rule can give, with their labels. */
export const givenRights: { flag: keyof WorkspaceRights; label: string }[] = [
  { flag: 'is_readable', label: 'UI_FOLLOWERS' },
  { flag: 'is_writable', label: 'UI_CONTRIBUTORS' },
  { flag: 'is_half_readable', label: 'UI_MUTED_FOLLOWERS' },
  { flag: 'is_admin', label: 'UI_MANAGERS' },
]

/** Groups levels by dimension, the lowest first. */
export function groupByIndex<Each extends Pick<Level, 'index'>>(levels: Each[]): [index: number, levels: Each[]][] {
  const groups = new Map<number, Each[]>()
  for (const level of levels) groups.set(Number(level.index), [...(groups.get(Number(level.index)) ?? []), level])
  return [...groups].sort(([one], [other]) => one - other)
}

/** The levels of a rule. Deleted ones are left out. */
export function getLevelsOf({ levels }: Partial<LevelRight>, all: Level[]) {
  const byId = new Map(all.map((level) => [Number(level.id), level]))
  return (levels ?? []).flatMap((id) => byId.get(Number(id)) ?? [])
}

export const countEmployees = ({ level_employees_count: counts }: LevelRight, levelId: number) =>
  Number(counts?.find(({ id }) => Number(id) === Number(levelId))?.total) || 0

/** The dimensions without a name, up to the highest one that has levels. */
export function getFreeIndexes(levels: Level[], configs: LevelConfig[]) {
  const highest = levels.reduce((most, { index }) => Math.max(most, Number(index)), 0)
  const named = new Set(configs.map(({ index }) => Number(index)))
  return Array.from({ length: highest }, (_, index) => index + 1).filter((index) => !named.has(index))
}

/** Converts a rule for its form: the chosen levels by dimension, and the rights in every data feed. */
export function toRuleForm(rule: Partial<LevelRight>, levels: Level[], workspaces: Workspace[]): LevelRightForm {
  const given = new Map((rule.level_right_workspaces ?? []).map((right) => [Number(right.workspace.id), right]))
  const rightsIn = ({ id }: { id: number }): WorkspaceRights => {
    const { is_admin, is_half_readable, is_readable, is_writable } = given.get(Number(id)) ?? {}
    return {
      is_admin: Boolean(is_admin),
      is_half_readable: Boolean(is_half_readable),
      is_readable: Boolean(is_readable),
      is_writable: Boolean(is_writable),
    }
  }
  // Rights in data feeds that this administrator can't see are kept.
  const all = [...(rule.level_right_workspaces ?? []).map(({ workspace }) => workspace), ...workspaces]
  const chosen = getLevelsOf(rule, levels).map(({ id, name, index }) => ({ id, name, index }))
  return {
    ...rule,
    levelsId: Object.fromEntries(
      groupByIndex(chosen).map(([index, own]) => [index, own.map(({ id, name }) => ({ id, name }))]),
    ),
    level_rights_update: Object.fromEntries(all.map((workspace) => [workspace.id, rightsIn(workspace)])),
  }
}
