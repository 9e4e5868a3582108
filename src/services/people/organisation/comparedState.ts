import type { LevelStatsRow } from './records'

/** What the deletion of levels rests on: their names, and whether anybody has them or a rule uses them. */
export const toLevelsState = (levels: Pick<LevelStatsRow, 'name' | 'usersCount' | 'rulesCount'>[]) =>
  levels.map(({ name, usersCount, rulesCount }) => [name, Number(usersCount) > 0, Number(rulesCount) > 0])

/** A rule that takes people out of lists: whom it hides, and where. */
export interface HidingRule {
  id: number
  roles?: string[]
  levels?: (number | string)[]
  role_to_apply: string
}

export const toHidingState = ({ roles = [], levels = [], role_to_apply }: HidingRule) => [
  role_to_apply,
  roles,
  levels.map(Number),
]
