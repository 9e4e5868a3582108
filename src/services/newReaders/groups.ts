import type { OrganizationalUnit } from '@/services/people/organisation/records'
import { everybody } from './question'

type Group = Pick<OrganizationalUnit, 'id' | 'name'>
/** User groups that may read something. Without any, everybody may. */
type Audience = Group[] | null | undefined

const holds = (groups: Group[], { id }: Group) => groups.some((group) => Number(group.id) === Number(id))
const narrowing = (audiences: Audience[]) => audiences.filter((groups): groups is Group[] => Boolean(groups?.length))

/** Whom other audiences let in. Whoever reads something belongs to all that lie around it, such as those of its category. */
export function findNewGroups(before: Audience[], after: Audience[]) {
  const now = narrowing(after).sort((one, other) => one.length - other.length)
  const isKept = (groups: Group[]) => now.some((others) => others.every((group) => holds(groups, group)))
  const opened = narrowing(before).filter((groups) => !isKept(groups))
  if (!opened.length) return []
  if (!now.length) return [everybody()]
  return now[0].filter((group) => !opened.every((groups) => holds(groups, group))).map(({ name }) => name)
}
