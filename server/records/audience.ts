import { type People, type Person, hasRole } from './people'

export type Target = number | { id: number }

/** The audience of a campaign, an article, an event or a notification. All of them use the same codes. */
export interface Audience {
  /** 0 everyone, 1 internal, 2 external, 3 readers of workspaces, 4 holders of levels, 5 members of units. */
  target?: number | string | null
  workspaces_target?: Target[]
  levels_target?: Target[]
  user_organizational_units_target?: Target[]
}

const idOf = (target: Target) => (typeof target === 'number' ? target : target.id)

/** The client sends records and gets ids. */
export const toTargetIds = (targets: Target[] = []) => targets.map(idOf)

export function isInAudience(people: People, person: Person, audience: Audience): boolean {
  const isOneOf = (ids: number[], targets: Target[] = []) => targets.some((target) => ids.includes(idOf(target)))
  const tests: Record<string, () => boolean> = {
    0: () => true,
    1: () => hasRole(person, 'ROLE_INTERNAL'),
    2: () => !hasRole(person, 'ROLE_INTERNAL'),
    3: () => isOneOf(people.readableWorkspaces(person), audience.workspaces_target),
    4: () =>
      isOneOf(
        person.employee.levels.map(({ id }) => id),
        audience.levels_target,
      ),
    5: () =>
      isOneOf(
        person.organizational_units.map(({ id }) => id),
        audience.user_organizational_units_target,
      ),
  }
  return tests[audience.target || 0]?.() ?? false
}

/** By the chosen audience: the limits of managers who may choose it. */
const choosers: Record<string, string> = { 0: '0', 1: '01', 2: '02', 3: '013', 4: '01', 5: '015' }

/** Whether a manager may reach this audience. Administrators can confine them, for each of their roles. */
export function mayReach(person: Person, role: string, audience: Audience) {
  const limit = String(person.campaign_restricted_targets[role] ?? 0)
  const isWithin = (targets: Target[] | undefined, allowed: number[] = []) =>
    !allowed.length || toTargetIds(targets).every((id) => allowed.includes(Number(id)))
  if (!choosers[String(audience.target || 0)]?.includes(limit)) return false
  if (limit === '3') return isWithin(audience.workspaces_target, person.campaign_restricted_workspaces[role])
  const groups = person.campaign_restricted_user_organizational_units[role]
  return limit !== '5' || isWithin(audience.user_organizational_units_target, groups)
}

export const audienceOf = (people: People, audience: Audience) =>
  people.all.filter((person) => person.enabled && isInAudience(people, person, audience))
