import { nextTick } from 'vue'
import { toJson } from '@/core/http'
import { loadPart } from '@/core/parts'
import { LastingStore } from '@/core/storage'
import { User } from '@/core/user/user'
import type { WriteId } from '@/core/sending/writes'
import { DraftFiles } from './files'
import { lifetime } from './lifetime'
import type { SendOptions } from './sendNew'
import { forgetSent } from './unanswered'

/** Only who sends something needs it, not the first page. */
const loadSending = () => import('./sendNew')

interface Dated {
  /** When it was written, in UTC. */
  date: string
}
interface Entry extends Dated {
  user_id: number
  /** Each text has one of its own from its first letter, so no later one can pass for a version of it. */
  text_id?: string
}
type Entries = Record<string, Entry>

/** A text at the moment when somebody sends it, and what has become of it since: other windows may hold it, too. */
export interface Pressed {
  /** What it is called while its answer is missing. */
  draft: string
  /** No later text gets that name. */
  isOneText: boolean
  /** False once another form has sent it, or discarded it. */
  isThere: () => boolean
  /** Another window has gone on writing: that stays when the answer comes. */
  isChanged: () => boolean
}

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
  /** By id: which text this form holds. */
  private readonly texts = new Map<string, string>()
  /** By id: what the form has taken over from another window (`follow`). */
  private readonly heard = new Map<string, string>()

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
    return this.open(`${id}`, entries[this.findKey(entries, `${id}`)])
  }

  /** When it was last changed, here or in another window. */
  getDate(id: number | string) {
    return this.findOwn(`${id}`)?.date
  }

  getAll() {
    const ids = Object.keys(this.read()).map((key) => key.replace(/@\d+$/, ''))
    return new Map([...new Set(ids)].map((id) => [id, this.get(id)!] as const).filter(([, draft]) => draft))
  }

  set(id: number | string, content: Content) {
    const text = toText(content)
    const text_id = this.findText(`${id}`) ?? `${Math.random()}`
    this.texts.set(`${id}`, text_id)
    if (!this.userId || this.seen.get(`${id}`) === text) return
    const entries = this.read()
    const entry = { ...JSON.parse(text), date: new Date().toISOString(), user_id: this.userId, text_id }
    entries[this.findKey(entries, `${id}`)] = entry
    if (this.store.set(this.name, entries)) this.seen.set(`${id}`, text)
  }

  /** Call it after the content was sent or discarded. A newer draft from another window is kept. */
  remove(id: number | string) {
    const text = this.texts.get(`${id}`) ?? id
    this.texts.delete(`${id}`)
    const entries = this.read()
    const key = this.findKey(entries, `${id}`)
    if (this.isOwn(entries[key])) {
      if (toText(entries[key]) !== this.seen.get(`${id}`)) return
      delete entries[key]
      this.seen.delete(`${id}`)
      this.store.set(this.name, entries)
    }
    forgetSent(`${this.name} ${text}`) // other windows look for the draft when they hear of that
  }

  /**
   * Sends something new that was written in this draft. It counts once, also when its answer was lost and the page has
   * been loaded again.
   */
  async sendOnce<Body extends object, Answer>(
    id: number | string,
    body: Body,
    send: (body: Body & WriteId) => Promise<Answer>,
    options?: SendOptions,
  ) {
    await nextTick() // what was typed last is in the draft by now
    const { draft, isChanged } = this.press(id)
    return (await loadPart(loadSending)).sendBody({ draft, isChanged }, body, send, options)
  }

  /** Removes the draft if it has arrived, although its answer never came. `begin` then empties the form. */
  async dropArrived(id: number | string, begin: () => unknown = () => {}) {
    if (!this.get(id)) return forgetSent(this.toSentName(id))
    await (await loadPart(loadSending)).dropArrived(this, id, begin)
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
        const text = this.seen.get(id)
        if (text === before.get(id)) continue
        if (text) this.heard.set(id, text)
        heard(id, drafts.get(id) ?? null)
      }
    })
  }

  /** Call it as soon as somebody sends the draft. */
  press(id: number | string): Pressed {
    const key = `${id}`
    const [text, content, heard] = [this.findText(key), this.findContent(key), this.heard.get(key)]
    // Browsers may refuse that, and another form may have stored its own text there.
    const isKept = text !== undefined && this.findStoredText(key) === text
    return {
      draft: this.toSentName(id),
      isOneText: text !== undefined,
      isThere: () => !isKept || this.findStoredText(key) === text,
      isChanged: () =>
        this.heard.get(key) !== heard || ![undefined, content, this.seen.get(key)].includes(this.findContent(key)),
    }
  }

  /** What a text is called while its answer is missing. */
  toSentName(id: number | string) {
    return `${this.name} ${this.findText(`${id}`) ?? id}`
  }

  private findText(id: string) {
    return this.texts.get(id) ?? this.findStoredText(id)
  }
  private findOwn(id: string) {
    const entries = this.read()
    const entry = entries[this.findKey(entries, id)]
    return this.isOwn(entry) ? entry : undefined
  }
  private findStoredText(id: string) {
    const entry = this.findOwn(id)
    return entry && toTextId(id, entry)
  }
  private findContent(id: string) {
    const entry = this.findOwn(id)
    return entry && toText(entry)
  }

  private read(): Entries {
    const stored = Object.entries(this.store.get<Entries>(this.name) ?? {})
    return Object.fromEntries(stored.filter(([, entry]) => isFresh(entry)))
  }

  private isOwn(entry?: Entry): entry is Entry {
    return Boolean(entry) && entry!.user_id === this.userId
  }

  /** The key is the id alone, unless another person who uses this browser has a draft there. */
  private findKey(entries: Entries, id: string) {
    const ownKey = `${id}@${this.userId}`
    return ownKey in entries || (id in entries && !this.isOwn(entries[id])) ? ownKey : id
  }

  private open(id: string, entry?: Entry) {
    if (!this.isOwn(entry)) return null
    this.seen.set(id, toText(entry))
    this.texts.set(id, toTextId(id, entry))
    const { user_id: _, text_id: __, ...draft } = entry
    return draft as Content & Dated
  }
}

/** The release before called a text like its draft. */
const toTextId = (id: string, { text_id }: Entry) => text_id ?? id

/** Sorts the members, so that the same content gives the same text in every window. */
function toText({ date: _date, user_id: _id, text_id: _text, ...content }: Partial<Entry>) {
  const isRecord = (value: unknown): value is object => typeof value === 'object' && !!value && !Array.isArray(value)
  const sort = (value: object) => Object.fromEntries(Object.entries(value).sort(([a], [b]) => (a < b ? -1 : 1)))
  return JSON.stringify(JSON.parse(toJson(content)!), (_, value) => (isRecord(value) ? sort(value) : value))
}
