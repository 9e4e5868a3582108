import type { Store } from '../store'
import { type People, type Person, hasRole } from './people'

/** Gives a role to everybody who has one of these roles or levels. */
interface HidingRule {
  id: number
  roles: string[]
  levels: number[]
  role_to_apply: string
}

export const hidingRoles = ['ROLE_HIDE_LIST_USERS', 'ROLE_HIDE_LIKE_LIST_USERS']

const isMeant = new Map<string, (person: Person) => boolean>([
  ['ROLE_EXTERNAL', (person) => !hasRole(person, 'ROLE_INTERNAL')],
  [
    'ROLE_INTERNAL_WITHOUT_ADMINS',
    (person) => hasRole(person, 'ROLE_INTERNAL') && !hasRole(person, 'ROLE_ADMIN', 'ROLE_SUPER_ADMIN'),
  ],
])
/** Whether somebody has a role, or belongs to those whom its name describes. */
export const holds = (person: Person, role: string) => isMeant.get(role)?.(person) ?? hasRole(person, role)

const covers = ({ roles, levels }: HidingRule, person: Person) =>
  roles.some((role) => holds(person, role)) || person.employee.levels.some(({ id }) => levels.includes(id))

/** Rules that hide the directory or the lists of likes. They hold for whoever comes under them later, too. */
export class HidingRules {
  constructor(
    private readonly store: Store,
    private readonly people: People,
  ) {
    people.all.follow((id, before) => {
      const person = people.all.get(id)
      if (person && (person.roles !== before?.roles || person.employee !== before?.employee)) this.apply(person)
    })
  }

  get all() {
    return this.store.collection<HidingRule>('hide_rules')
  }

  add(rule: Omit<HidingRule, 'id'>) {
    this.all.insert(rule)
    this.people.all.all().forEach((person) => this.apply(person))
  }
  remove(ids: number[]) {
    for (const id of ids) this.all.remove(id)
    this.people.all.all().forEach((person) => this.apply(person))
  }

  /** Gives the roles of the rules that cover the person, and takes away the others. */
  private apply(person: Person) {
    const given = this.all.filter((rule) => covers(rule, person)).map(({ role_to_apply }) => role_to_apply)
    const roles = [...person.roles.filter((role) => !hidingRoles.includes(role)), ...new Set(given)]
    if (roles.join() !== person.roles.join()) this.people.all.update(person.id, { roles })
  }
}
