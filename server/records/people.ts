import { randomUUID } from 'node:crypto'
import { simplify } from '../../src/core/simplify'
import type { LevelConfig } from '../../src/services/people/organisation/records'
import type { New, Store } from '../store'
import type * as Wire from '../wire'

export interface Level {
  id: number
  name: string
  /** The dimension (region, shop, trade …), counted from 1. */
  index: number
}

export interface OrganizationalUnit {
  id: number
  position: number
  name: string
  staff_count: string
  entity: boolean
  for_externals: boolean
  targetable: boolean
}

/** A person's stored record. Members that depend on other records are added in `information`. */
export interface Person {
  id: number
  securedId: string
  username: string
  email: string
  first_name: string
  last_name: string
  full_name: string
  lang: string
  job: string
  company: string
  city: string
  phone_number: string
  phone_number_other: string
  mobile_phone_number: string
  birth_date: string
  show_email_in_directory: boolean
  image_profile_name: string
  image_profile: string
  enabled: boolean
  disable_reason: string
  /** When the account was closed. */
  left_at?: string
  created_at: string
  roles: string[]
  employee: { id?: number; levels: Level[] }
  organizational_units: OrganizationalUnit[]
  user_achievement: Wire.UserRef['user_achievement']
  users_reported: number[]
  default_subscription_type: number
  activity_report_interval: number
  last_notification_id_viewed_from_panel: number
  allow_sponsorship: boolean
  /** The colleague who recommended the platform to them. */
  sponsorId?: number
  hasAccessReviews: boolean
  campaign_restricted_targets: Record<string, string>
  campaign_restricted_workspaces: Record<string, number[]>
  campaign_restricted_user_organizational_units: Record<string, number[]>
  missions_manager_levels_ids: number[]
  restrictedLevelConfigs: unknown[]
  /** The workspaces to which a top ambassador can suggest posts. Without any, all. */
  post_restricted_workspaces?: number[]
  /** The key for the server's interface. */
  api_key?: string
  playerId?: string
  /** Set on what `asAssisted` returns. */
  readonly isAssisted?: true
}

/** Members that other modules add: rights on workspaces, unread posts, subscriptions. */
interface PersonDetails {
  workspaces_rules: Wire.WorkspaceRule[]
  campaign_subscriptions: { campaign_id: number; type: number }[]
  unread_posts: number[]
  own_unread_posts: number[]
  unread_comments: number[]
  unread_notifications: number
  notificationsData: Wire.Notification[]
  [more: string]: unknown
}

type Describe = (person: Person) => Partial<PersonDetails>

export const hasRole = (person: Person | null | undefined, ...roles: string[]) =>
  roles.some((role) => person?.roles.includes(role))

/**
 * The person as an administrator acts for them: the same record, but what they keep to themselves isn't there. That is
 * their chats, and what they have answered without their name.
 */
export const asAssisted = (person: Person): Person =>
  new Proxy(person, { get: (record, name) => name === 'isAssisted' || Reflect.get(record, name) })

/** Whether the person is one of them, also while somebody assists them. */
export const isAmong = (people: Person[], { id }: Person) => people.some((one) => one.id === id)

/** Whether the person belongs to one of the user groups. */
export const isMember = ({ organizational_units }: Person, units: { id: number }[] = []) =>
  units.some(({ id }) => organizational_units.some((own) => own.id === id))

const known = new Map<string, string[]>()
const mostKnown = 100_000

/** Each name is split into words only once, since a search compares thousands of names at every key. */
function toWords(text: string) {
  let words = known.get(text)
  if (!words) {
    if (known.size >= mostKnown) known.clear()
    words = simplify(text)
      .split(/[\s@.,;()'-]+/)
      .filter(Boolean)
    known.set(text, words)
  }
  return words
}

/** Whether each word of the search is the beginning of a word in the texts, whatever the accents and case. */
export function matchesWords(search: string, ...texts: string[]) {
  return toWords(search).every((searched) =>
    texts.some((text) => toWords(text).some((word) => word.startsWith(searched))),
  )
}

/** What a search looks for in an address: behind the "@" stands the company, which all colleagues share. */
export const searchedIn = (email: string, search: string) => (search.includes('@') ? email : email.split('@')[0])

export class People {
  /** Whether a person can read a workspace. `Workspaces` sets this function. */
  readsWorkspace: (person: Person, workspaceId: number) => boolean = () => false
  private readonly descriptions: Describe[] = []
  private readonly named: (name: string) => Person[]
  private readonly called: (name: string) => Person[]
  private readonly administering: (isAdministrator: boolean) => Person[]

  constructor(
    private readonly store: Store,
    private readonly now: () => string,
  ) {
    this.named = this.all.indexedBy(({ username, email }) => [username, email])
    this.called = this.all.groupedBy(({ full_name }) => simplify(full_name))
    this.administering = this.all.groupedBy((person) => person.enabled && hasRole(person, 'ROLE_ADMIN'))
  }

  get all() {
    return this.store.collection<Person>('people')
  }

  /** Adds members to the signed-in person's record. Other modules call this. */
  describe(describe: Describe) {
    this.descriptions.push(describe)
  }

  details(person: Person): PersonDetails {
    const details: PersonDetails = {
      workspaces_rules: [],
      campaign_subscriptions: [],
      unread_posts: [],
      own_unread_posts: [],
      unread_comments: [],
      unread_notifications: 0,
      notificationsData: [],
    }
    for (const describe of this.descriptions) Object.assign(details, describe(person))
    return details
  }

  /** The signed-in person's own record. An administrator who assists them also gets it, so it holds no key. */
  information(person: Person): Wire.User {
    const { api_key: _key, ...record } = person
    return { ...record, ...this.details(person) }
  }

  /**
   * The record for administrators, without the person's notifications. The key for the interface is only shown to
   * administrators who can give its role.
   */
  account(person: Person, reader: Person) {
    const { api_key, restrictedLevelConfigs } = person
    const configs = this.store.collection<LevelConfig>('level_configs')
    const register = this.store.collection<{ id: number; first_name?: string; last_name?: string }>('employees')
    const { first_name, last_name } = register.get(person.employee.id) ?? {}
    return {
      ...person,
      employee: { ...person.employee, first_name, last_name },
      restricted_level_configs: configs.filter(({ index }) => restrictedLevelConfigs.includes(index)),
      api_key: hasRole(reader, 'ROLE_SUPER_ADMIN') ? api_key : undefined,
    }
  }

  byName(username: string) {
    return this.named(username.trim().toLowerCase()).at(0)
  }

  /** Who is meant in a file: by their address, or by a name that nobody else has. */
  byAnyName(name: string) {
    const [one, ...others] = this.called(simplify(name)).filter(({ enabled }) => enabled)
    return this.byName(name) ?? (others.length ? undefined : one)
  }

  /** The addresses that belong to nobody. */
  unknownAmong(addresses: string[] = []) {
    return addresses.filter((address) => address.trim() && !this.byName(address))
  }

  /**
   * Who decides about something that waits: the first group in which somebody has an active account, and where there is
   * none, the administrators. Notifications, lists and rights go by this, so that nothing waits for nobody.
   */
  deciders(...groups: Iterable<number | null | undefined>[]): Person[] {
    for (const ids of groups) {
      const present = [...new Set(ids)].flatMap((id) => this.all.get(id) ?? []).filter(({ enabled }) => enabled)
      if (present.length) return present
    }
    return this.administering(true)
  }

  /** The short record used in posts, comments, likes and search results. */
  ref(id: number | Person): Wire.UserRef {
    const person = typeof id === 'number' ? this.all.get(id) : id
    if (!person) return { ...former, id: id as number }
    return {
      id: person.id,
      first_name: person.first_name,
      last_name: person.last_name,
      full_name: person.full_name,
      image_profile_name: person.image_profile_name,
      image_profile: person.image_profile,
      email: person.show_email_in_directory ? person.email : '',
      company: person.company,
      job: person.job,
      phone_number: person.phone_number,
      user_achievement: person.user_achievement,
      employee: { levels: person.employee.levels },
    }
  }

  add(given: Partial<New<Person>> & Pick<Person, 'email' | 'first_name' | 'last_name'>): Person {
    const email = given.email.trim().toLowerCase()
    const person = this.all.insert({
      ...structuredClone(blank),
      securedId: randomUUID(),
      username: email,
      full_name: `${given.first_name} ${given.last_name}`,
      ...structuredClone(given),
      email,
    })
    if (!person.image_profile) this.setPicture(person, `initials-${person.id}.svg`)
    return person
  }

  close({ id }: Pick<Person, 'id'>, reason: 'by_admin' | 'no_more_in_file' = 'by_admin') {
    this.all.update(id, { enabled: false, disable_reason: reason, left_at: this.now() })
  }
  reopen({ id }: Pick<Person, 'id'>) {
    this.all.update(id, { enabled: true, disable_reason: '', left_at: undefined })
  }

  setPicture(person: Person, name: string) {
    this.all.update(person.id, { image_profile: name, image_profile_name: name })
  }
}

const blank: Omit<Person, 'id' | 'securedId' | 'username' | 'email' | 'first_name' | 'last_name' | 'full_name'> = {
  lang: 'fr',
  job: '',
  company: '',
  city: '',
  phone_number: '',
  phone_number_other: '',
  mobile_phone_number: '',
  birth_date: '',
  show_email_in_directory: true,
  image_profile_name: '',
  image_profile: '',
  enabled: true,
  disable_reason: '',
  created_at: '',
  roles: [],
  employee: { levels: [] },
  organizational_units: [],
  user_achievement: null,
  users_reported: [],
  default_subscription_type: 1,
  activity_report_interval: 1,
  last_notification_id_viewed_from_panel: 0,
  allow_sponsorship: false,
  hasAccessReviews: false,
  campaign_restricted_targets: {},
  campaign_restricted_workspaces: {},
  campaign_restricted_user_organizational_units: {},
  missions_manager_levels_ids: [],
  restrictedLevelConfigs: [],
}

const former: Wire.UserRef = {
  id: 0,
  first_name: 'Ancien',
  last_name: 'collègue',
  full_name: 'Ancien collègue',
  image_profile_name: 'initials-0.svg',
  image_profile: 'initials-0.svg',
  email: '',
  company: '',
  job: '',
  phone_number: '',
  user_achievement: null,
  employee: { levels: [] },
}
