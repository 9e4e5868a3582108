import { beyondSwitches } from '../../src/core/sending/beyondSwitches'
import { type Person, hasRole } from './people'
import type { Collection, Store } from '../store'

interface ConfigFlag {
  name: string
  value: boolean | number
}

interface TextConfig {
  name: string
  value: string
}

interface PlatformLanguage {
  id: string
  code: string
  name: string
  enabled: boolean
}

/** A setting as the forms send it. */
export interface Entry {
  name?: string | null
  value?: unknown
  /** Missing for switches. All other values are texts. */
  type?: string | null
  /** It can be changed for a single user group. */
  allowEntities?: boolean | null
}

/** To whom a value applies: everybody, one user group, or one person who has chosen it. */
type Owner = 'platform' | `unit:${number}` | `person:${number}`

interface Setting<Value> {
  id: string
  name: string
  owner: Owner
  value: Value
}

/** Texts that aren't sent with the general settings: their screens load them one by one. */
const keptApart = [
  'EMPLOYEE_CONFIGS',
  'APP_URLS',
  'CUSTOM_TRANSLATIONS',
  'SUPER_ADMIN_SNIPPETS',
  'NOTIFICATIONS_SCHEDULING',
  'NOTIFICATIONS_SCHEDULING_DATA',
]

/** What this server takes beyond the interface: `../writes`. */
const ownSwitches = [...new Set(Object.values(beyondSwitches))].map((name): Setting<boolean> => ({
  id: '',
  name,
  owner: 'platform',
  value: true,
}))

const getZone = () => Intl.DateTimeFormat().resolvedOptions().timeZone

export class Settings {
  readonly languages: Collection<PlatformLanguage>
  private readonly switches: Collection<Setting<ConfigFlag['value']>>
  private readonly texts: Collection<Setting<string>>

  constructor(store: Store) {
    this.languages = store.collection('languages')
    this.switches = store.collection('switches')
    this.texts = store.collection('texts')
  }

  enabledLanguages() {
    return this.languages.filter((language) => language.enabled)
  }

  /** If several owners have set a switch, the last one counts. */
  flags(owners: Owner[] = ['platform']): ConfigFlag[] {
    return merge([...ownSwitches, ...this.switches.all()], owners)
  }

  textConfigs(owners: Owner[] = ['platform']): TextConfig[] {
    const texts = merge(this.texts.all(), owners).filter(({ name }) => !keptApart.includes(name))
    // Dates on the platform have no time zone, so clients in other zones need to know which one is meant.
    return owners.includes('platform') ? [{ name: 'TIMEZONE', value: getZone() }, ...texts] : texts
  }

  isOn(name: string, person?: Person | null) {
    return Boolean(this.flags(ownersFor(person)).find((flag) => flag.name === name)?.value)
  }

  /** What somebody has chosen for themselves, if anything. */
  choiceOf(name: string, personId: number) {
    return this.switches.get(`person:${personId}/${name}`)?.value
  }

  /** Whether only administrators change what stands in this person's profile. */
  isProfileClosed(person: Person) {
    return hasRole(person, 'ROLE_INTERNAL') && this.isOn('HAS_RESTRICTED_PROFILE_EDITING', person)
  }

  text(name: string): string {
    return this.texts.get(`platform/${name}`)?.value ?? ''
  }

  json<T>(name: string, otherwise: T): T {
    try {
      return JSON.parse(this.text(name)) as T
    } catch {
      return otherwise
    }
  }

  /** How many wrong passwords an account takes before it pauses. */
  get mostRefusals() {
    return (this.isOn('MAX_CONNEXION_ATTEMPTS_ACTIVE') && Number(this.text('MAX_CONNEXION_ATTEMPTS'))) || 5
  }

  isStored(name: string) {
    return [this.switches, this.texts].some((settings) => settings.get(`platform/${name}`))
  }

  setFlag(name: string, value: unknown, owner: Owner = 'platform') {
    const kept = typeof value === 'number' ? value : value === true || value === 'true' || value === '1'
    this.switches.insert({ id: `${owner}/${name}`, name, owner, value: kept })
  }

  /**
   * The form sends all switches at once. Only those that differ are stored for the unit, so that later changes of the
   * platform still apply to the others.
   */
  setUnitFlags(unit: number, entries: Entry[]) {
    const owner = `unit:${unit}` as const
    const current = new Map(this.flags(['platform', owner]).map(({ name, value }) => [name, Boolean(value)]))
    for (const { name, value, type, allowEntities } of entries) {
      const isChanged = name && Boolean(value) !== (current.get(name) ?? false)
      if (!type && allowEntities && isChanged) this.setFlag(name, value, owner)
    }
  }

  setText(name: string, value: unknown, owner: Owner = 'platform'): TextConfig {
    const text = value == null ? '' : typeof value === 'string' ? value : JSON.stringify(value)
    this.texts.insert({ id: `${owner}/${name}`, name, owner, value: text })
    return { name, value: text }
  }
}

export function ownersFor(person: Person | null | undefined, withOwnChoices = true): Owner[] {
  if (!person) return ['platform']
  const units = person.organizational_units.map((unit): Owner => `unit:${unit.id}`)
  return ['platform', ...units, ...(withOwnChoices ? [`person:${person.id}` as const] : [])]
}

function merge<Value>(settings: Setting<Value>[], owners: Owner[]) {
  const values = new Map<string, Value>()
  for (const owner of owners) {
    for (const setting of settings) if (setting.owner === owner) values.set(setting.name, setting.value)
  }
  return [...values].map(([name, value]) => ({ name, value }))
}
