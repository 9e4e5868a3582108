import { nextTick } from 'vue'
import { tell } from '@/core/alert/questions'
import { toJson } from '@/core/http'
import { loadPart } from '@/core/parts'
import { LastingStore } from '@/core/storage'
import { User } from '@/core/user/user'
import type { Press } from '@/core/writes'
import { DraftFiles } from './files'
import { lifetime } from './lifetime'
import type { SendOptions } from './sendNew'
import { beginAnother, countEarlier, forgetSent } from './unanswered'

/** Only who sends something needs it, not the first page. */
const loadSending = () => import('./sendNew')

interface Dated {
  /** When it was written, in UTC. */
  date: string
}
interface Entry extends Dated {
  user_id: number
}
type Entries = Record<string, Entry>

const isFresh = (entry?: Dated | null) => Date.now() - Date.parse(entry?.date ?? '') < lifetime

/**
 * Unsent input, by the id of the record that it belongs to. It outlasts a reload, a lost session and a closed browser,
 * and only its author gets it back. Create the object when an editor opens, as the person may be signed out when it
 * closes. Call `set` whenever the content changes: it only writes what has changed in this window, so that an old
 * window doesn't overwrite the draft of a newer one.
 *
 * Where sending it makes something new, `sendOnce` does so, and the opening form calls `dropArrived`.
 */
export class Drafts<Content extends object> {
  /** Null while an administrator assists somebody: nothing is stored then. */
  private readonly userId = User.isSwitched() ? null : Number(User.user?.id) || null
  /** By id: the content that this window last read or wrote. */
  private readonly seen = new Map<string, string>()
  /** By id: how many texts were there before the one of this form. */
  private readonly places = new Map<string, number>()

  readonly files: DraftFiles

  /** `name` is the key in the browser's storage. */
  constructor(
    private readonly name: string,
    private readonly store = LastingStore,
  ) {
    this.files = new DraftFiles(name, this.userId)
  }

  get(id: number | string): (Content & Dated) | null {
    const entries = this.read()
    return this.open(`${id}`, entries[this.findPlace(entries, `${id}`)])
  }

  getAll() {
    const ids = Object.keys(this.read()).map((place) => place.replace(/@\d+$/, ''))
    return new Map([...new Set(ids)].map((id) => [id, this.get(id)!] as const).filter(([, draft]) => draft))
  }

  set(id: number | string, content: Content) {
    const text = toText(content)
    if (!this.userId || this.seen.get(`${id}`) === text) return
    const entries = this.read()
    const entry = { ...JSON.parse(text), date: new Date().toISOString(), user_id: this.userId }
    entries[this.findPlace(entries, `${id}`)] = entry
    if (this.store.set(this.name, entries)) this.see(`${id}`, text)
  }

  /** Call it after the content was sent or discarded. A newer draft from another window is kept. */
  remove(id: number | string) {
    forgetSent(this.toSentName(id))
    const entries = this.read()
    const place = this.findPlace(entries, `${id}`)
    if (!this.isOwn(entries[place]) || toText(entries[place]) !== this.seen.get(`${id}`)) return
    delete entries[place]
    this.seen.delete(`${id}`)
    this.places.delete(`${id}`)
    beginAnother(`${this.name} ${id}`)
    this.store.set(this.name, entries)
  }

  /**
   * Sends something new that was written in this draft. It counts once, also when its answer was lost and the page has
   * been loaded again.
   */
  async sendOnce<Body extends object, Answer>(
    id: number | string,
    body: Body,
    send: (body: Body & Press) => Promise<Answer>,
    options?: SendOptions,
  ) {
    await nextTick() // what was typed last is in the draft by now
    return (await loadPart(loadSending)).sendBody(this.toSentName(id), body, send, options)
  }

  /** Removes the draft if it has arrived, although its answer never came. `begin` then empties the form. */
  async dropArrived(id: number | string, begin: () => unknown = () => {}) {
    const draft = this.get(id)
    const text = this.seen.get(`${id}`)
    if (!draft) return forgetSent(this.toSentName(id))
    const { hasArrived } = await loadPart(loadSending)
    if (!(await hasArrived(this.toSentName(id), draft.date)) || this.seen.get(`${id}`) !== text) return
    this.remove(id)
    begin()
    tell('UI_FIRST_ARRIVED')
  }

  /**
   * Calls the listener when another window has changed a draft, with null if it was removed. Returns a function that
   * stops it.
   */
  follow(heard: (id: string, draft: (Content & Dated) | null) => void) {
    return this.store.onChange(this.name, () => {
      const before = new Map(this.seen)
      const drafts = this.getAll()
      for (const id of new Set([...before.keys(), ...drafts.keys()])) {
        if (!drafts.has(id)) this.seen.delete(id)
        if (this.seen.get(id) !== before.get(id)) heard(id, drafts.get(id) ?? null)
      }
    })
  }

  /** Returns whether the draft is still there later on: another window may have sent it, or discarded it. */
  watch(id: number | string) {
    const isStored = () => {
      const entries = this.read()
      return this.isOwn(entries[this.findPlace(entries, `${id}`)])
    }
    const isKept = isStored() // browsers may refuse that
    return () => !isKept || isStored()
  }

  /** What a text is called while its answer is missing. One that was given up since is no version of the next. */
  toSentName(id: number | string) {
    const name = `${this.name} ${id}`
    const place = this.places.get(`${id}`) ?? countEarlier(name)
    return place === countEarlier(name) ? name : `${name} before ${place}`
  }

  private see(id: string, text: string) {
    this.seen.set(id, text)
    this.places.set(id, this.places.get(id) ?? countEarlier(`${this.name} ${id}`))
  }

  private read(): Entries {
    const stored = Object.entries(this.store.get<Entries>(this.name) ?? {})
    return Object.fromEntries(stored.filter(([, entry]) => isFresh(entry)))
  }

  private isOwn(entry?: Entry): entry is Entry {
    return Boolean(entry) && entry!.user_id === this.userId
  }

  /** The key is the id alone, unless another person who uses this browser has a draft there. */
  private findPlace(entries: Entries, id: string) {
    const ownPlace = `${id}@${this.userId}`
    return ownPlace in entries || (id in entries && !this.isOwn(entries[id])) ? ownPlace : id
  }

  private open(id: string, entry?: Entry) {
    if (!this.isOwn(entry)) return null
    this.see(id, toText(entry))
    const { user_id: _, ...draft } = entry
    return draft as Content & Dated
  }
}

/** Sorts the members, so that the same content gives the same text in every window. */
function toText({ date: _date, user_id: _id, ...content }: Partial<Entry>) {
  const isRecord = (value: unknown): value is object => typeof value === 'object' && !!value && !Array.isArray(value)
  const sort = (value: object) => Object.fromEntries(Object.entries(value).sort(([a], [b]) => (a < b ? -1 : 1)))
  return JSON.stringify(JSON.parse(toJson(content)!), (_, value) => (isRecord(value) ? sort(value) : value))
}
