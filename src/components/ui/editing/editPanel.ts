/**
 * One panel for a kind of record. It edits a copy, keeps a draft, asks before something is lost, waits for files, and
 * stores only what this person has changed on top of the record as it is by then:
 *
 *   export const brandPanel = new EditPanel<Brand>({
 *     name: 'brand',
 *     load: ({ id }) => Brands.getBrand(id),
 *     save: (brand) => Brands.saveBrand(brand),
 *   })
 *
 * - Its form: `<EditDialog v-slot="{ model }" :panel="brandPanel" :title>`, in the screen or in the area's
 *   `dialogs.ts`. `const saved = await ask(brandPanel.edit(brand))` opens it, for a new record as well.
 * - Where two people have changed the same field, one chooses between both versions. `labels` name what isn't among the
 *   form's `fields`; `{ text, show }` turns a stored value into words, and `{ follows: 'title' }` is for a field that
 *   nobody fills in.
 * - What else it is opened for, such as the workspace of a status: `edit(status, { about: workspace })`. `load`, `save`
 *   and the words get that with the record, since the dialog may show the next one by then.
 * - A list with its form in one dialog, such as a workspace's statuses: the list stands in the slot "above",
 *   `panel.turnTo(entry)` fills the form, `next` keeps it open after a save.
 * - A form that stands on the page: `./useSavedForm`. An unusual editor uses the parts: `findChanges`
 *   (`services/differences`), `joinChanges`, `useUnsaved`, and `saveOrAdd` or `isNewWanted` (`./storeAsNew`) for what a
 *   colleague has deleted.
 */
import { toRaw } from 'vue'
import { tell } from '@/core/alert/questions'
import type { Words } from '@/core/alert/records'
import { areChangesGivenUp } from '@/core/alert/unsavedChanges'
import { quietly, type ErrorBody } from '@/core/http'
import { later } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import { Panel, type Held } from '@/core/modal/panel'
import { savedRecord, type Shape } from '@/core/answerShapes'
import { sendRequest, type Request } from '@/core/request'
import { Route } from '@/core/router/router'
import { isGone } from '@/core/refusals'
import { User } from '@/core/user/user'
import { sendFresh } from '@/core/sending/writes'
import { act, isActing } from '@/services/actions'
import { readFirst } from '@/services/decisions'
import { applyChanges, findChanges, type Changes } from '@/services/differences'
import { copyRecord } from '@/services/copyRecord'
import { ChangeDrafts } from '@/services/drafts/changeDrafts'
import { takeNumber, toNumbered, leaveNumber } from '@/services/drafts/numbers'
import { settleFiles } from '@/services/files/uploads/uploads'
import { sendForm } from '@/components/ui/form/refused'
import { mayGo } from './closing'
import { joinChanges, type FieldLabels, type Labels } from './joinChanges'
import { isNewWanted, saveOrAdd, toNew } from './storeAsNew'

export interface EditPanelOptions<Model, Saved = unknown, About = unknown> {
  /** Of its dialog, and of the drafts that are kept in the browser. */
  name: string
  /** The record as it is by now; nothing when it is gone. New records aren't asked for. */
  load: (model: Model, about: About) => Promise<Model | undefined>
  /** Sends it at once. Where something else must be loaded before, it sends by `sendFresh` (`core/sending/writes`) itself. */
  save: (model: Model, about: About, dialog: Held<Saved>) => Promise<Saved>
  /**
   * A record as its form shows it, with whatever that fills in by itself. It holds for the one that is edited and for the
   * one that `load` finds, so that nobody is told of changes that nobody has made.
   */
  toForm?: (record: Model) => Model
  /** What the screen relies on in the answer to a save, where it shows that. */
  reads?: Shape<Saved>
  /**
   * Asks what has to be asked before it is stored, by `askOnce` (`core/sending/readAnew`), and rejects when that isn't
   * meant. `now` is the record as it is by now; a new one has none.
   */
  confirm?: (stored: Model, now: Model | undefined, about: About) => Promise<unknown>
  /** If it is gone when somebody saves it, it can't be stored as a new record. */
  onlyExisting?: boolean
  /** Lists of entries that belong to the record alone: once it is stored as a new one, they are new too. */
  parts?: (keyof Model)[]
  /** The key of a text that says what is lost even if it is stored as a new one. */
  lost?: string
  /** Where two people have changed the same field: what the form's own `fields` don't name as people read it. */
  labels?: (about: About) => ReturnType<Labels>
  /** Fields that drafts leave out: these stay in the browser. */
  secrets?: string[]
  /** The words for success and failure. Without the latter, the request shows its failure itself. */
  done?: Words | ((model: Model) => Words)
  failed?: string | ((model: Model) => string)
  /** How long these words stay, in ms. */
  duration?: number
  /** The dialog stays open and goes on with this record; its `edit` never resolves. */
  next?: (about: About) => Model
}

export interface Opening<Model = unknown, About = unknown> {
  /** What else the dialog is opened for. */
  about?: About
  /** What a new record belongs to: it has a draft of its own there. */
  parent?: unknown
  /** `isHere`: nobody has left the dialog meanwhile. */
  savedCallback?: (saved: Model, isHere: boolean) => void
}

/**
 * One record in the dialog, from its opening on. The next one has all of this for itself, so that a record that is still
 * on its way stays what it was.
 */
interface Opened<Model, About> {
  /** What the page holds of the record. */
  source: Model
  about: About
  model: Model
  /** What its form calls the fields. */
  names: FieldLabels
  /** As it was when somebody began to change it. */
  original: Model
  drafts: ChangeDrafts
  draftId: number | string
  savedCallback: NonNullable<Opening<Model, About>['savedCallback']>
}

/**
 * A dialog that changes one record: `edit` opens it with a copy, and resolves with the record as it is stored. What is
 * written in it outlives a reload, a refusal and an ended session, but not a dialog that somebody closes.
 */
export class EditPanel<Model extends { id?: number }, Saved = unknown, About = unknown> extends Panel<Saved> {
  request: Request<void> | null = null
  private opened: Opened<Model, About> | null = null
  private opening: Opening<Model, About> = {}
  /** The number of this window among those in which such a record is written. */
  private window = 1
  private saving?: Promise<unknown>
  /** What the page holds of records that have been saved since, as it was then: it may not have heard of that yet. */
  private readonly overtaken = new WeakMap<Model, Model>()

  constructor(private readonly options: EditPanelOptions<Model, Saved, About>) {
    super(options.name)
  }

  get model() {
    return this.opened?.model ?? null
  }
  get about() {
    return this.opening.about
  }

  /** Where the page doesn't hold the whole record, or an older one, the dialog opens while that loads. */
  edit(record: Model | (() => Promise<Model>), opening: Opening<Model, About> = {}): Promise<Saved> {
    if (typeof record !== 'function' && this.isOvertaken(record))
      return this.edit(async () => (await this.options.load(record, opening.about as About)) ?? record, opening)
    Object.assign(this, { opening, opened: null, request: null, window: 1 })
    if (typeof record === 'function') {
      const request = sendRequest(async () => {
        const loaded = await record()
        if (!loaded.id) await this.findWindow()
        if (this.request === request) this.begin(loaded)
      })
      this.request = request
    } else if (record.id || !navigator.locks) this.begin(record)
    else {
      const answer = this.ask(false)
      const dialog = this.hold()
      void this.findWindow().then(() => {
        if (!dialog.isOpen()) return
        this.begin(record)
        this.open()
      })
      return answer
    }
    return this.ask()
  }

  private isOvertaken(record: Model) {
    const before = this.overtaken.get(toRaw(record))
    return Boolean(before && !findChanges(before, this.toForm(record)))
  }

  private get newId() {
    return `new in ${this.opening.parent ?? 'nothing'}`
  }
  private get kind() {
    return `${this.options.name} ${this.newId}`
  }
  /** Each window has a draft of its own for each kind of new record. */
  private async findWindow() {
    this.window = await takeNumber(this.kind, new ChangeDrafts(`${this.options.name}.drafts`), this.newId)
  }
  protected override forget() {
    leaveNumber(this.kind, this.isSaving() ? this.saving : undefined)
  }

  /** Goes on with another record in the open dialog. */
  async turnTo(record: Model) {
    if (!(await this.mayClose())) return
    if (!record.id) await this.findWindow()
    this.begin(record)
  }

  private toForm(record: Model) {
    return this.options.toForm?.(record) ?? record
  }

  private begin(record: Model) {
    const { about, savedCallback = () => {} } = this.opening
    const model = copyRecord(this.toForm(record))
    const drafts = new ChangeDrafts(`${this.options.name}.drafts`)
    const draftId = model.id ?? toNumbered(this.newId, this.window)
    const resumed = drafts.resume(draftId, this.toFields(model))
    this.opened = {
      source: toRaw(record),
      about: about as About,
      model: resumed ? this.fromFields(resumed.model) : model,
      names: {},
      original: resumed ? this.fromFields(resumed.original) : copyRecord(model),
      drafts,
      draftId,
      savedCallback,
    }
    if (resumed) tell('EDITOR_DRAFTS_RETRIEVE_TOAST', 3000)
    const { opened } = this
    if (!model.id) void drafts.dropArrived(draftId, () => this.opened === opened && this.begin(record))
  }

  /** For a record whose parts two people may change apart from each other: each part as a field. */
  protected toFields(model: Model): object {
    return model
  }
  protected fromFields(fields: object) {
    return fields as Model
  }

  /** A record of thousands of parts can look at those alone that have changed. */
  protected findChanges({ original, model }: Opened<Model, About>, leftOut: string[] = []): Changes | null {
    const [before, after] = [original, model].map((record) => {
      const fields = Object.entries(this.toFields(record))
      return Object.fromEntries(fields.filter(([name]) => !leftOut.includes(name)))
    })
    return findChanges(before, after)
  }
  isChanged() {
    return Boolean(this.opened && this.findChanges(this.opened))
  }

  /** The server has stored a part of what was sent: what is corrected from here on is compared with that. */
  protected goOnFrom(stored: Model, sent: Model) {
    if (this.model?.id !== stored.id) return
    Object.assign(this.model!, copyRecord(sent))
    this.opened!.original = copyRecord(stored)
  }

  /** Sets fields that the form fills in by itself: they don't count as changes. */
  complete(fields: Partial<Model>) {
    const { opened } = this
    if (!opened) return
    const changes = this.findChanges(opened)
    Object.assign(opened.original, copyRecord(fields))
    Object.assign(opened.model, copyRecord(fields))
    // What was begun before the page was loaded again comes on top.
    if (changes) Object.assign(opened.model, this.fromFields(applyChanges(this.toFields(opened.model), changes)))
  }

  /** Returns false where some of it stays out: a file that hasn't arrived, or a secret. */
  keepDraft(opened = this.opened) {
    if (!opened) return
    const { secrets = [] } = this.options
    const isWhole = opened.drafts.keep(opened.draftId, this.findChanges(opened, secrets))
    return isWhole !== false && !secrets.some((name) => name in (this.findChanges(opened)?.after ?? {}))
  }
  private forgetDraft() {
    this.opened?.drafts.remove(this.opened.draftId)
  }

  /** The form calls them so, for whoever has to choose between two versions of one. */
  nameFields(names: FieldLabels) {
    if (this.opened) this.opened.names = names
  }

  isSaving() {
    return Boolean(this.model && isActing(this.model, 'save'))
  }

  /** Somebody closes it without having saved. */
  async mayClose() {
    const isLeft = this.model ? mayGo(toRaw(this.model), 'save', Route.name) : undefined
    if (isLeft) this.keepDraft()
    if (isLeft !== undefined) return isLeft
    const isGivenUp = !this.isChanged() || (await areChangesGivenUp())
    if (isGivenUp) this.forgetDraft()
    // The closing form may not write a draft again.
    if (isGivenUp && this.opened) this.opened.original = copyRecord(this.opened.model)
    return isGivenUp
  }

  /** The page has gone: with the consent of the person, or because their session has ended. */
  leave() {
    if (User.isLoggedIn()) this.forgetDraft()
    else this.keepDraft()
    this.cancel()
  }
  close() {
    this.cancel()
  }

  private mayBeNew(failure: ErrorBody) {
    return isGone(failure) && !this.options.onlyExisting
  }

  /** Puts this person's changes into the record as it is by now, so that others' changes stay. */
  private async join({ model, about, names }: Opened<Model, About>, changes: Changes | null) {
    const check = async (stored: Model, before?: Model) => {
      await this.options.confirm?.(stored, before, about)
      return stored
    }
    if (!model.id) return check(model)
    const load = () => this.options.load(model, about)
    const now = await quietly(readFirst(load), (failure) => this.mayBeNew(failure)).catch((failure) => {
      if (!this.mayBeNew(failure)) throw failure
    })
    if (!now && this.options.onlyExisting) return model
    if (!now) return (await isNewWanted(this.options.lost)) ? toNew(model, this.options.parts) : null
    const { name, labels } = this.options
    const getLabels = async () => ({ ...names, ...(await labels?.(about)) })
    const before = this.toForm(now)
    const fields = await joinChanges(`${name} ${model.id}`, this.toFields(before), changes, getLabels)
    return fields && check(this.fromFields(fields), before)
  }

  /** Where only a part of it comes back, the rest is as it was sent. */
  protected async readStored(answer: Promise<Saved>, record: Model, before?: Model): Promise<Saved> {
    const saved = await savedRecord(answer, record, undefined, before)
    return this.options.reads?.read({ ...record, ...saved }) ?? saved
  }
  private async sendJoined(joined: Model, changes: Changes | null, opened: Opened<Model, About>, dialog: Held<Saved>) {
    const { onlyExisting, parts, lost } = this.options
    const save = (record: Model) => this.options.save(record, opened.about, dialog)
    if (!joined.id) {
      const options = { isReplaceable: true, chosen: changes?.after ?? {} }
      const sent = opened.drafts.sendOnce(opened.draftId, joined, save, options)
      return { record: joined, answer: await this.readStored(sent, joined) }
    }
    const change = (record: Model) =>
      this.readStored(record.id ? sendFresh(() => save(record)) : save(record), record, opened.original)
    return onlyExisting ? { record: joined, answer: await change(joined) } : saveOrAdd(joined, change, parts, lost)
  }

  private async sendChanges(opened: Opened<Model, About>, dialog: Held<Saved>) {
    if (!(await settleFiles(opened.model))) return null
    const changes = this.findChanges(opened)
    const joined = await this.join(opened, changes)
    if (joined && !joined.id) this.keepDraft(opened)
    return joined && this.sendJoined(joined, changes, opened, dialog)
  }

  async save() {
    const { opened } = this
    if (!opened) return
    const { model, about } = opened
    const { failed, duration, next, done } = this.options
    const dialog = this.hold()
    this.saving = act(model, 'save', {
      send: () => sendForm(model, () => this.sendChanges(opened, dialog)),
      settle: (saved) => {
        if (!saved) return
        opened.drafts.remove(opened.draftId)
        if (opened.source.id) this.overtaken.set(opened.source, copyRecord(this.toForm(opened.source)))
        Object.assign(model, saved.record)
        opened.original = copyRecord(model)
        const isHere = this.opened === opened && dialog.isOpen()
        if (isHere) {
          if (next && Modal.isOpen(this.modalName)) this.begin(next(about))
          else dialog.send(saved.answer)
        }
        later(() => opened.savedCallback(model, isHere)) // a page that is loaded again finds the focus where the dialog has given it back
      },
      done: (saved) => saved && (typeof done === 'function' ? done(model) : done),
      failed: typeof failed === 'function' ? failed(model) : failed,
      duration,
    })
    await this.saving
  }
}

/** For code that draws or opens a panel, but doesn't read its answer. */
// eslint-disable-next-line @typescript-eslint/no-explicit-any
export type AnyEditPanel<Model extends { id?: number }> = EditPanel<Model, any, any>
