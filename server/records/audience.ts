import { type People, type Person, hasRole } from './people'

type Target = number | { id: number }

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

export const audienceOf = (people: People, audience: Audience) =>
  people.all.filter((person) => person.enabled && isInAudience(people, person, audience))
