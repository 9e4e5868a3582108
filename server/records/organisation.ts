import type {
  DirectoryConfig,
  GroupConfig,
  LevelConfig,
  OrganizationalUnit,
  WorkspaceRights,
} from '../../src/services/people/organisation/records'
import type { Store } from '../store'
import { HidingRules } from './hidingRules'
import { type Level, type People, type Person, hasRole } from './people'
import type { Rule, Workspace, Workspaces } from './workspaces'

export interface StoredLevel extends Level {
  created_at?: string
}

/** Rights on workspaces for everybody who has one of the levels. */
export interface LevelRule {
  id: number
  name: string
  enable: boolean
  levels: number[]
  rights: (WorkspaceRights & { workspaceId: number })[]
}

const flags = ['is_readable', 'is_half_readable', 'is_writable', 'is_admin'] as const

const levelIds = (person: Pick<Person, 'employee'>) => person.employee.levels.map(({ id }) => id)

/** Whether an address is somebody's, as people write it: with capitals, or blanks around it. */
export const isAddressOf = ({ email }: Pick<Person, 'email'>, address: string) => address.trim().toLowerCase() === email
const read = new WeakMap<string[], Set<string>>()
/** Whether somebody is in a list, which can hold as many addresses as there are people. */
function names(addresses: string[] | undefined, { email }: Pick<Person, 'email'>) {
  if (!addresses?.length) return false
  const known = read.get(addresses) ?? new Set(addresses.map((address) => address.trim().toLowerCase()))
  read.set(addresses, known)
  return known.has(email)
}

export const hasOneOf = (person: Person, ids: number[] = []) => levelIds(person).some((id) => ids.includes(id))

/** A unit as its readers may know it: the addresses in it are for administrators. */
export const withoutAddresses = <Unit extends object>(unit: Unit) => {
  const { excluded_emails: _excluded, manualUserEmails: _added, ...known } = unit as Unit & Partial<OrganizationalUnit>
  return known
}

/**
 * The staff's dimensions and levels, the user groups, and the settings of the directory. Whoever gets or loses a level
 * or a right, in whichever way, joins or leaves what depends on it.
 */
export class Organisation {
  readonly hidingRules: HidingRules
  private readonly enabledWith: (levelId: number) => Person[]

  constructor(
    private readonly store: Store,
    private readonly people: People,
    private readonly workspaces: Workspaces,
  ) {
    this.hidingRules = new HidingRules(store, people)
    this.enabledWith = people.all.indexedBy((person) => (person.enabled ? levelIds(person) : []))
    people.all.follow((id, before) => {
      const person = people.all.get(id)
      if (!person) return
      if (before && person.roles !== before.roles) this.followKind(person, before)
      if (person.employee !== before?.employee) this.followLevels(person, before)
      if (before && person.email !== before.email) this.followAddress(person, before)
      if (!before) this.joinUnits(person)
    })
    workspaces.rules.follow((id, before) => {
      const rule = workspaces.rules.get(id)
      if (rule && before) this.followRights(rule, before)
    })
  }

  get levels() {
    return this.store.collection<StoredLevel>('levels')
  }
  get levelConfigs() {
    return this.store.collection<LevelConfig>('level_configs')
  }
  get levelRules() {
    return this.store.collection<LevelRule>('level_rules')
  }
  get units() {
    return this.store.collection<OrganizationalUnit>('organizational_units')
  }
  get groupConfigs() {
    return this.store.collection<GroupConfig>('group_configs')
  }
  get directoryConfigs() {
    return this.store.collection<DirectoryConfig>('directory_configs')
  }

  peopleWithLevel(ids: number[]) {
    return [...new Set(ids.flatMap((id) => this.enabledWith(id)))]
  }

  /** How many people each level has, by its id. */
  countByLevel() {
    const counts = new Map<number, number>()
    for (const person of this.people.all.filter(({ enabled }) => enabled)) {
      for (const id of levelIds(person)) counts.set(id, (counts.get(id) ?? 0) + 1)
    }
    return counts
  }

  /** Whether a person belongs to a unit automatically, because of their levels, workspaces or address. */
  isLinked(unit: OrganizationalUnit, person: Person) {
    const isIn = (ids: number[] | undefined, right: 'is_readable' | 'is_writable') =>
      ids?.some((id) => {
        const workspace = this.workspaces.all.get(id)
        return workspace && this.workspaces.rightsOf(workspace, person)[right]
      })
    if (names(unit.excluded_emails, person)) return false
    return Boolean(
      names(unit.manualUserEmails, person) ||
      hasOneOf(person, unit.levels_target) ||
      isIn(unit.readable_workspaces_target, 'is_readable') ||
      isIn(unit.writable_workspaces_target, 'is_writable'),
    )
  }

  /** Saves a unit and updates its members. People who no longer meet its conditions are removed. */
  saveUnit(unit: Omit<OrganizationalUnit, 'id'> & { id?: number }) {
    const before = unit.id ? structuredClone(this.units.get(unit.id)) : undefined
    const saved = unit.id
      ? this.units.update(unit.id, unit)
      : this.units.insert({ position: this.units.size + 1, ...unit })
    if (!saved) return undefined
    for (const person of this.people.all.all()) {
      const isMember = person.organizational_units.some(({ id }) => id === saved.id)
      const wasLinked = Boolean(before && this.isLinked(before, person))
      const isLeftOut = names(saved.excluded_emails, person)
      this.attach(person, saved, this.isLinked(saved, person) || (isMember && !wasLinked && !isLeftOut))
    }
    return saved
  }

  removeUnit(id: number) {
    for (const person of this.people.all.all()) this.attach(person, { id }, false)
    return this.units.remove(id)
  }

  private followLevels(person: Person, before?: Person) {
    const comesOrGoes = (ids?: number[]) => hasOneOf(person, ids) !== Boolean(before && hasOneOf(before, ids))
    for (const rule of this.levelRules.filter(({ enable, levels }) => enable && comesOrGoes(levels)))
      this.applyRule(rule, [person])
    for (const unit of this.units.filter(({ levels_target }) => comesOrGoes(levels_target)))
      this.attach(person, unit, this.isLinked(unit, person))
  }

  /** Whoever joins or leaves the company gets what the data feeds give to such people by default. */
  private followKind(person: Person, before: Person) {
    for (const workspace of this.workspaces.all.all()) {
      const [was, is] = [before, person].map((each) => this.workspaces.firstRights(workspace, each))
      const changed = flags.filter((flag) => was[flag] !== is[flag])
      if (changed.length) this.setGiven(workspace, person, changed)
    }
    this.joinUnits(person)
  }

  private followAddress(person: Person, before: Person) {
    const isNamed = ({ excluded_emails, manualUserEmails }: OrganizationalUnit) =>
      [person, before].some((each) => names(excluded_emails, each) || names(manualUserEmails, each))
    for (const unit of this.units.filter(isNamed)) this.attach(person, unit, this.isLinked(unit, person))
  }

  private joinUnits(person: Person) {
    const isNew = ({ id }: OrganizationalUnit) => !person.organizational_units.some((unit) => unit.id === id)
    for (const unit of this.units.filter((each) => isNew(each) && this.isLinked(each, person)))
      this.attach(person, unit, true)
  }

  private followRights({ workspace_id, personId, ...now }: Rule, before: Rule) {
    const person = this.people.all.get(personId)
    const comesOrGoes = (ids: number[] = [], right: 'is_readable' | 'is_writable') =>
      now[right] !== before[right] && ids.includes(workspace_id)
    for (const unit of person ? this.units.all() : [])
      if (
        comesOrGoes(unit.readable_workspaces_target, 'is_readable') ||
        comesOrGoes(unit.writable_workspaces_target, 'is_writable')
      )
        this.attach(person!, unit, this.isLinked(unit, person!))
  }

  /** Updates the rights that a rule gives to people. A right is only taken away if no other rule gives it. */
  applyRule(rule: LevelRule, people = this.people.all.filter((person) => hasOneOf(person, rule.levels))) {
    for (const { workspaceId, ...rights } of rule.rights) {
      const workspace = this.workspaces.all.get(workspaceId)
      if (!workspace) continue
      const given = flags.filter((flag) => rights[flag])
      for (const person of people) this.setGiven(workspace, person, given)
    }
  }

  /** Sets these rights to what the workspace and the rules for levels give the person. */
  private setGiven(workspace: Workspace, person: Person, given: (typeof flags)[number][]) {
    const first = this.workspaces.firstRights(workspace, person)
    const isGiven = (flag: (typeof flags)[number]) =>
      first[flag] ||
      this.levelRules
        .filter(({ enable, levels }) => enable && hasOneOf(person, levels))
        .some(({ rights }) => rights.some((other) => other.workspaceId === workspace.id && other[flag]))
    this.workspaces.setRule(workspace, person, Object.fromEntries(given.map((flag) => [flag, isGiven(flag)])))
  }

  /** The directory's settings for a person, or null if they may not use it. */
  directoryFor(person: Person) {
    const enabled = this.directoryConfigs.filter((config) => config.enabled)
    const own = enabled.filter(
      ({ restrictedOrganizationalUnits: units = [] }) =>
        !units.length || units.some(({ id }) => person.organizational_units.some((unit) => unit.id === id)),
    )
    const isLetIn = hasRole(person, 'ROLE_INTERNAL') && !hasRole(person, 'ROLE_HIDE_LIST_USERS')
    return isLetIn && (own.length || !enabled.length) ? own : null
  }

  private attach(person: Person, unit: Pick<OrganizationalUnit, 'id'> & Partial<OrganizationalUnit>, isIn: boolean) {
    const others = person.organizational_units.filter(({ id }) => id !== unit.id)
    const isMember = others.length < person.organizational_units.length
    if (!isIn && !isMember) return
    const { id, name = '', position = 0, entity = false, for_externals = false, targetable = false } = unit
    const own = { id, name, position, entity, for_externals, targetable, staff_count: unit.staff_count ?? '' }
    this.people.all.update(person.id, { organizational_units: isIn ? [...others, own] : others })
  }
}
