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

/** Whether an id is among the targets, which are read when somebody first asks. */
function isTarget(targets?: Target[] | null) {
  let ids: Set<number> | undefined
  return ({ id }: { id: number }) => (ids ??= new Set(toTargetIds(targets ?? []))).has(id)
}

/** Returns a function that tells who belongs to the audience: quicker than `isInAudience` for thousands of people. */
export function findMembers(people: People, audience: Audience): (person: Person) => boolean {
  const isLevel = isTarget(audience.levels_target)
  const isUnit = isTarget(audience.user_organizational_units_target)
  const tests: Record<string, (person: Person) => boolean> = {
    0: () => true,
    1: (person) => hasRole(person, 'ROLE_INTERNAL'),
    2: (person) => !hasRole(person, 'ROLE_INTERNAL'),
    3: (person) => Boolean(audience.workspaces_target?.some((target) => people.readsWorkspace(person, idOf(target)))),
    4: (person) => person.employee.levels.some(isLevel),
    5: (person) => person.organizational_units.some(isUnit),
  }
  return tests[audience.target || 0] ?? (() => false)
}

export const isInAudience = (people: People, person: Person, audience: Audience) =>
  findMembers(people, audience)(person)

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

export function audienceOf(people: People, audience: Audience) {
  const isMember = findMembers(people, audience)
  return people.all.filter((person) => person.enabled && isMember(person))
}
