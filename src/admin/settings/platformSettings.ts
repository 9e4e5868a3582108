import { markRaw, reactive } from 'vue'
import { getScreenNames } from '@/admin/shell/switches'
import { joinChanges } from '@/components/ui/editing/joinChanges'
import type { Label } from '@/components/ui/editing/values'
import { tell } from '@/core/alert/questions'
import { savedRecord } from '@/core/answerShapes'
import { Connection } from '@/core/sending/connection'
import { quietly, toJson } from '@/core/http'
import { later } from '@/core/later'
import type { SettingEntry, SettingsGroup } from '@/core/settings/catalogue/records'
import { Languages } from '@/core/settings/languages'
import type { PlatformLanguage } from '@/core/settings/records'
import { AppSettings } from '@/core/settings/settings'
import { onPersonChange, watchPerson } from '@/core/user/person'
import { Init } from '@/core/start/init'
import { readAnew } from '@/core/sending/readAnew'
import { sendFresh } from '@/core/sending/writes'
import type { OrganizationalUnit } from '@/services/people/organisation/records'
import { loadStored } from './loadSettings'
import { isOffered, readValue, toRequest, toStored, type StoredValues } from './values'

/** What somebody has changed on the page, and how far it has come. */
interface Change {
  value: unknown
  /** The value before the change. */
  before: unknown
  state: 'typed' | 'saving' | 'saved' | 'refused'
  /** When the server refuses it, a typed text stays in its field; a choice goes back to the former value. */
  isTyped: boolean
}

export type Unsent = Record<string, Change>
type Stored = Awaited<ReturnType<typeof loadStored>>

const typedKinds = ['integer', 'text', 'long_text']
const typingPause = 750
/** Shared by all pages: one that opens waits for what the one before still saves. */
let queue: Promise<void> | null = null
onPersonChange(() => (queue = null))
export const isSaving = () => Boolean(queue)

/** What is stored once everything that is on its way has arrived. */
export const loadSettled = async (unit: number | null) => {
  await queue
  return loadStored(unit)
}

const keyOf = ({ code }: PlatformLanguage) => `language ${code}`

/** The settings of the platform, or of one organisational unit, saved one after the other as they are changed. */
export class PlatformSettings {
  private readonly changes: Record<string, Change | undefined> = {}
  private stored: StoredValues = new Map()
  languages: PlatformLanguage[] = []
  private forgetPause = () => {}
  /** A page, and what is typed in it, belongs to one person. */
  private readonly isSame = watchPerson()
  private readonly entries: Map<string, SettingEntry>

  constructor(
    readonly groups: SettingsGroup[],
    readonly unit: Pick<OrganizationalUnit, 'id' | 'name'> | null,
  ) {
    markRaw(groups)
    this.entries = markRaw(new Map(groups.flatMap(({ settings }) => settings.map((entry) => [entry.name, entry]))))
    return reactive(this) as this
  }

  async open(loaded?: Stored) {
    this.take(loaded ?? (await loadSettled(this.unitId)))
    return this
  }
  private async load() {
    this.take(await loadStored(this.unitId))
  }
  private take({ values, languages }: Stored) {
    Object.assign(this, { stored: values, languages })
  }
  private get unitId() {
    return this.unit && Number(this.unit.id)
  }

  getValue(entry: SettingEntry) {
    return this.getShown(entry.name, readValue(entry, this.stored))
  }
  isLanguageOn(language: PlatformLanguage) {
    return Boolean(this.getShown(keyOf(language), language.enabled))
  }
  private getShown(key: string, stored: unknown) {
    const change = this.changes[key]
    const isOwn = change && change.state !== 'saved' && (change.state !== 'refused' || change.isTyped)
    return isOwn ? change.value : stored
  }

  getState(key: string) {
    return this.changes[key]?.state
  }
  getLanguageState(language: PlatformLanguage) {
    return this.getState(keyOf(language))
  }

  isOn(name: string) {
    const entry = this.entries.get(name)
    return Boolean(entry && this.getValue(entry))
  }
  isOffered(item: SettingEntry | SettingsGroup) {
    return isOffered(item, (name) => this.isOn(name), Boolean(this.unit))
  }

  /** The texts that the search looks in. A setting is also found by the switch that it needs, and by its screens. */
  getTexts({ name, label, needed = '' }: SettingEntry) {
    return [label, this.entries.get(needed)?.label ?? '', ...getScreenNames(name)]
  }

  /** Whether something isn't stored yet; with `isStuck`, only what was refused counts. */
  hasUnsaved(isStuck = false) {
    return Object.values(this.changes).some(
      (change) => (change!.state === 'refused' && change!.isTyped) || (!isStuck && /typed|saving/.test(change!.state)),
    )
  }

  /** Saved when they stop typing, or leave the field. */
  type(entry: SettingEntry, value: unknown) {
    this.note(entry.name, value, this.getValue(entry), true)
    this.forgetPause()
    this.forgetPause = later(() => this.saveTyped(), typingPause)
  }
  saveTyped() {
    this.forgetPause()
    for (const entry of this.entries.values()) if (this.getState(entry.name) === 'typed') this.saveText(entry)
  }

  choose(entry: SettingEntry, value: unknown) {
    this.note(entry.name, value, this.getValue(entry))
    if (entry.type) this.saveText(entry)
    else this.saveSwitches(entry.name)
  }
  switchLanguage(language: PlatformLanguage, isOn: boolean) {
    this.note(keyOf(language), isOn, language.enabled)
    this.saveSwitches(keyOf(language))
  }

  private note(key: string, value: unknown, shown: unknown, isTyped = false) {
    const last = this.changes[key]
    const before = last && last.state !== 'saved' ? last.before : shown
    this.changes[key] = { value, before, state: 'typed', isTyped }
  }

  /** Saves all switches and languages together. They are loaded first, as colleagues may have changed some. */
  private saveSwitches(key: string) {
    return this.save(key, 'UI_CONFIGURATION_UPDATED', async ({ value }) => {
      await this.load()
      const languages = this.languages.map((each) =>
        keyOf(each) === key ? { ...each, enabled: Boolean(value) } : each,
      )
      const answers = await sendFresh(() =>
        Promise.allSettled([
          ...this.groups.map((group) =>
            AppSettings.saveSettings(toRequest(group, this.stored, key, value), this.unitId, key),
          ),
          Languages.saveAll(languages, languages.find((each) => keyOf(each) === key)?.code ?? ''),
        ]),
      )
      const failed = answers.find((answer) => answer.status === 'rejected')
      if (failed) throw failed.reason
      this.languages = languages
      this.stored.set(key, value)
      void Init.afterBoot() // menus and buttons around the page follow at once
      return true
    })
  }

  /** A text is saved by itself, and always for the whole platform. */
  saveText(entry: SettingEntry) {
    const { name } = entry
    return this.save(name, 'UI_CONFIGURATION_SAVED', async (change) => {
      await this.load()
      const now = { value: readValue(entry, this.stored) }
      const own = { before: { value: change.before }, after: { value: change.value } }
      const joined = await joinChanges(`setting ${this.unitId} ${entry.name}`, now, own, () => ({
        value: toLabel(entry),
      }))
      if (!joined) return false
      const value = toStored(entry, joined.value)
      const [sent, before] = [value, this.stored.get(name)].map((each) => ({ name, value: each }))
      const answer = sendFresh(() => AppSettings.saveTextConfig({ ...entry, value }))
      const saved = await savedRecord(answer, sent, undefined, before)
      // Servers may trim texts or clean them, which is nobody's change.
      this.stored.set(name, saved.value ?? value ?? '')
      return true
    })
  }

  /** One after the other, so that the last change is the one that stays. */
  private save(key: string, done: string, send: (change: Change) => Promise<boolean>) {
    const change = this.changes[key]!
    change.state = 'saving'
    const saving = (queue ?? Promise.resolve()).then(async () => {
      try {
        await Connection.untilThere()
        if (!this.isSame()) return
        const isDone = await readAnew(() => send(change))
        change.state = isDone ? 'saved' : 'refused'
        if (isDone) tell(done)
      } catch (failure) {
        // Several requests were sent: the change itself may have been stored.
        await quietly(this.load()).catch(() => {})
        change.state = this.isStored(key, change.value) ? 'saved' : 'refused'
        if (failure instanceof Error) throw failure
      }
      const next = this.changes[key]!
      if (next !== change && change.state === 'saved') next.before = change.value
    })
    const settled = saving
      .catch(() => {})
      .then(() => {
        if (queue === settled) queue = null
      })
    queue = settled
    return saving
  }

  private isStored(key: string, value: unknown) {
    const entry = this.entries.get(key)
    const stored = entry ? readValue(entry, this.stored) : this.languages.find((each) => keyOf(each) === key)?.enabled
    if (!entry?.type) return Boolean(stored) === Boolean(value)
    return toJson(stored ?? '') === toJson(value ?? '')
  }

  /** Typed texts that aren't saved yet, to be offered when the page opens again. */
  getUnsent(withRefused: boolean): Unsent {
    const unsent = Object.entries(this.changes).filter(
      ([, change]) => change!.isTyped && change!.state !== 'saved' && (withRefused || change!.state !== 'refused'),
    )
    return Object.fromEntries(unsent.map(([name, change]) => [name, { ...change!, state: 'refused' }]))
  }
  resume(unsent: Unsent) {
    for (const [name, change] of Object.entries(unsent)) {
      if (this.entries.has(name) && !this.isStored(name, change.value)) this.changes[name] = change
    }
  }
}

/** How both versions read where two people have changed the same setting. */
function toLabel({ label, choices }: SettingEntry): Label {
  const nameOf = (value: unknown) =>
    choices?.find((each) => `${each.value}` === `${value}`)?.label ?? String(value ?? '')
  return choices ? { text: label, show: (value) => [value].flat().map(nameOf).join(', ') } : label
}

export const isTypedKind = ({ type }: SettingEntry) => typedKinds.includes(`${type}`)
