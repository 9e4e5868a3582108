import { markRaw, reactive, toRaw } from 'vue'
import { joinChanges } from '@/components/ui/editing/joinChanges'
import { isNewWanted } from '@/components/ui/editing/storeAsNew'
import { sendForm } from '@/components/ui/form/refused'
import { Alert } from '@/core/alert/alert'
import { isConfirmed, tell, warning } from '@/core/alert/questions'
import { quietly } from '@/core/http'
import { runConcurrently } from '@/core/concurrency'
import { readAnew } from '@/core/sending/readAnew'
import { t } from '@/core/translations/translate'
import { watchPerson } from '@/core/user/person'
import { User } from '@/core/user/user'
import { newWriteId, sendFresh, type WriteId } from '@/core/sending/writes'
import { act, isActing, withdraw } from '@/services/actions'
import { applyChanges, findChanges } from '@/services/differences'
import { findIn, seeIn } from '@/services/listedRecords'
import { repeatMoves } from '@/services/repeatMoves'
import { ChangeDrafts } from '@/services/drafts/changeDrafts'
import { findArrived } from '@/services/drafts/sendNew'
import { findSections } from '@/services/widgets/sections'
import type { SpringboardConfig, WidgetConfig, WidgetFieldDefinition } from '@/services/widgets/settings/records'
import { toWidgetState } from '@/services/widgets/settings/comparedState'
import {
  findLack,
  getLabels,
  putSettings,
  toEdited,
  toSettings,
  withSettings,
  type EditedWidget,
  type Settings,
} from './editedWidget'
import type { WidgetPage } from './pages'
import { copy, paste, readStyle, readWidgets, toExport } from './transfer'

type Options = SpringboardConfig & { styling: WidgetFieldDefinition[] }

/** A widget that the server doesn't know yet, as a draft keeps it. */
interface Added {
  index: number
  type: string
  settings: Settings
  /** The id of the write that has sent it. */
  write?: string
}

type Fields = Record<number, Settings> & { options: Settings; added: Added[] }

/** The widgets of one position, as somebody arranges and changes them. */
class WidgetEditor {
  items: EditedWidget[] = []
  options: Options = { styling: [] }
  /** The one whose form is open. */
  current: EditedWidget | null = null
  selectedOrganizationalUnitFilter: number | null = null
  selectedWidgetType: string | null = null
  unshiftWidgetOnList = false

  /** Each widget, and the look of the position, as the server has it. A new widget has no entry. */
  private readonly origins = markRaw(new WeakMap<object, Settings>())
  /** The widgets as they were read, for the decision to delete one. */
  private readonly read = markRaw(new WeakMap<object, WidgetConfig>())
  /** The widgets that were opened. Only these are searched for changes, as there may be many. */
  private readonly opened = markRaw(new WeakSet<object>())
  /** How the new widgets were sent. */
  private readonly writeIds = markRaw(new WeakMap<object, WriteId>())
  private drafts: ChangeDrafts | null = new ChangeDrafts('widgets.drafts')
  private ordering = Promise.resolve()
  /** The order of the stored widgets from which this window has moved some. */
  private knownOrder: number[] = []
  private isOrderSaved = true
  private isLoaded = false
  /** The server answers with the widget that it has stored. */
  private isNamed = true

  constructor(
    readonly page: WidgetPage,
    readonly position: number,
  ) {
    markRaw(page)
  }

  async load() {
    const { service } = this.page
    const arrived = await this.findArrived()
    const [stored, options] = await Promise.all([this.loadStored(), service.getConfigs(this.position)])
    this.items = (stored ?? []).map((widget) => this.open(widget))
    this.knownOrder = this.getOrder()
    this.options = this.toOptions(options)
    for (const each of [...this.items, this.options]) this.origins.set(toRaw(each), toSettings(each))
    this.resumeDraft(arrived)
    const entries = this.items.flatMap(({ fields, styling }) => [...fields, ...styling])
    for (const { special, value } of entries) if (special === 'colors') service.addColor(value)
    this.isLoaded = true
    this.keepDraft()
    return true
  }

  private open(stored: WidgetConfig) {
    const widget = toEdited(this.page.service, stored)
    this.read.set(widget, stored)
    return widget
  }

  private toOptions(stored?: SpringboardConfig | null) {
    return this.page.service.mergeSpringboardWithDefaultConfigs(stored) as Options
  }

  // Unsaved changes survive a reload and an ended session.

  private get draftId() {
    return `${this.page.editor}/${this.position}`
  }

  private getOrigin(configured: object) {
    return this.origins.get(toRaw(configured)) ?? {}
  }
  /** The settings of each widget by its id, those of the position, and the new widgets with their places. */
  private toFields(
    items: EditedWidget[],
    read: (configured: EditedWidget | Options) => Settings,
    added: Added[] = [],
  ): Fields {
    const known = items.filter(({ id }) => id).map((widget) => [widget.id, read(widget)])
    return { ...Object.fromEntries(known), options: read(this.options), added }
  }
  private getChanges() {
    const added = this.items.flatMap((widget, index) =>
      widget.id
        ? []
        : [
            {
              index,
              type: widget.type,
              settings: toSettings(widget),
              write: this.writeIds.get(toRaw(widget))?.$$write,
            },
          ],
    )
    const opened = this.items.filter((widget) => this.opened.has(toRaw(widget)))
    return findChanges(
      this.toFields(opened, (each) => this.getOrigin(each)),
      this.toFields(opened, toSettings, added),
    )
  }

  /** New widgets that are stored, although their answers never came: their ids, by those of their writes. */
  private async findArrived() {
    const added = (this.drafts?.get(this.draftId)?.after?.added ?? []) as Added[]
    const find = async ({ write }: Added) =>
      [write, (await findArrived<WidgetConfig>({ $$write: write }))?.data.id] as const
    return new Map(await Promise.all(added.map(find)))
  }

  private resumeDraft(arrived: Map<string | undefined, number | null | undefined>) {
    const begun = this.drafts?.resume(this.draftId, this.toFields(this.items, toSettings))
    if (!begun) return
    const { original, model } = begun
    for (const widget of this.items) this.resume(widget, original[widget.id!], model[widget.id!])
    this.resume(this.options, original.options, model.options)
    for (const { index, type, settings, write } of model.added) {
      const id = arrived.get(write)
      const known = id && this.items.find((widget) => Number(widget.id) === Number(id))
      if (known) this.resume(known, toSettings(known), settings)
      else this.items.splice(index, 0, withSettings(toEdited(this.page.service, { type }), settings))
    }
    this.number()
    this.openForm(this.items.find((widget) => this.isChanged(widget)))
    if (this.isChanged()) tell('EDITOR_DRAFTS_RETRIEVE_TOAST', 3000)
  }
  private resume(configured: EditedWidget | Options, original: Settings, model: Settings) {
    this.origins.set(toRaw(configured), original)
    putSettings(configured, model)
    if (findChanges(original, model)) this.opened.add(toRaw(configured))
  }

  keepDraft() {
    return this.isLoaded ? this.drafts?.keep(this.draftId, this.getChanges()) : undefined
  }

  /** Called when the page goes: keeps the draft, and sends an order that hasn't arrived once more. */
  async leave() {
    if (!this.isLoaded || !this.drafts) return
    this.drafts.leave(this.draftId, this.getChanges())
    this.drafts = null
    if (User.isLoggedIn()) await this.postOrder(this.isOrderSaved, () => quietly(this.loadStored()))
  }

  get filteredItems() {
    const unit = this.selectedOrganizationalUnitFilter
    if (!unit) return this.items
    return this.items.filter((widget) => {
      const units = this.page.service.getWidgetFieldValueForKey<{ value: number }[]>(widget, 'organizationUnits')
      return !units?.length || units.some(({ value }) => Number(value) === unit)
    })
  }

  getTitle(widget: WidgetConfig) {
    return this.page.service.getWidgetFieldValueForKey<string>(widget, 'title') ?? ''
  }

  /** What comes of a setting that is empty, or of a section whose end is missing: then no section is drawn. */
  getLack(widget: EditedWidget) {
    const isLoose = widget.type === 'section-start' && !findSections(this.items).some(({ start }) => start === widget)
    return isLoose ? 'UI_SHOWS_NOTHING' : findLack(widget)?.words
  }

  /** Whether there is something in it to save. */
  isChanged(configured?: EditedWidget | Options) {
    if (!configured) return Boolean(this.getChanges())
    return Boolean(findChanges(this.getOrigin(configured), toSettings(configured)))
  }

  /** What is saved by itself: widgets, and the look of the position. */
  getChanged() {
    if (isActing(this, 'save')) return [this]
    const widgets = this.items.filter((each) => !each.id || (this.opened.has(toRaw(each)) && this.isChanged(each)))
    return this.isChanged(this.options) ? [...widgets, this.options] : widgets
  }

  /** New widgets and changed ones, except those on their way. One that nobody has opened can't have changed. */
  findUnsaved() {
    return this.items.filter(
      (each) =>
        !isActing(each, 'save') &&
        (!each.id || each === this.current || this.opened.has(toRaw(each))) &&
        (!each.id || this.isChanged(each)),
    )
  }

  addWidget() {
    const { service } = this.page
    const type = this.selectedWidgetType
    if (!type) return
    const added = [toEdited(service, { type })]
    if (type === 'section-start' && !this.unshiftWidgetOnList) added.push(toEdited(service, { type: 'section-end' }))
    this.place(added)
    this.editWidget(this.unshiftWidgetOnList ? this.items[0] : this.items.at(-added.length)!)
  }

  setOrder(items: EditedWidget[]) {
    this.items = items
    this.number()
  }

  editWidget(widget: EditedWidget) {
    this.openForm(this.current === widget ? undefined : widget)
  }
  /** Whatever has a form can change in it. */
  private openForm(widget?: EditedWidget) {
    this.current = widget ?? null
    if (widget) this.opened.add(toRaw(widget))
  }

  async saveWidget(widget: EditedWidget) {
    const isNew = !widget.id
    const index = this.items.indexOf(widget)
    // A section is stored together with its new end marker: without that, it would end at that of another section. Once
    // the section itself has arrived, only the marker that follows can be its own.
    const markers = this.items.slice(index + 1).filter(({ type }) => type.startsWith('section-'))
    const isOwnEnd = ({ id, type }: EditedWidget) => !id && type === 'section-end'
    const end = widget.type === 'section-start' ? (isNew ? markers : markers.slice(0, 1)).find(isOwnEnd) : undefined
    const { id } = widget
    const isSaved = await act(widget, 'save', {
      send: async () => (await this.send(widget)) && (!end || this.send(end)),
      done: (isStored) => isStored && 'UI_WIDGET_SAVED',
    })
    this.keepDraft()
    if (isSaved && (end || widget.id !== id)) await this.saveWidgetsOrder(true)
  }

  /** Those that nobody has changed are stored already. */
  async saveAllWidgets() {
    await act(this, 'save', {
      send: async () => {
        const changed = this.items.filter((widget) => this.isChanged(widget))
        const ids = changed.map(({ id }) => id)
        let areSaved = true
        const isSame = watchPerson()
        const save = async (widget: EditedWidget) => {
          let isStored = false
          if (isSame()) await act(widget, 'save', { send: async () => (isStored = await this.send(widget)) })
          areSaved &&= isStored
        }
        const known = changed.filter(({ id }) => id)
        const [first, ...others] = changed.filter(({ id }) => !id)
        if (first) await save(first)
        // Their order follows below. Where the server doesn't name what it has stored, only the latest can be found.
        await runConcurrently(others, this.isNamed ? 6 : 1, save)
        for (const widget of known) await save(widget) // these may ask which version to keep
        this.keepDraft()
        if (isSame() && changed.some(({ id }, index) => id !== ids[index])) await this.saveWidgetsOrder(true)
        return areSaved
      },
      done: (areSaved) => areSaved && 'UI_WIDGETS_SAVED',
    })
  }

  saveWidgetsOrder(isSilent = false) {
    this.number()
    return this.postOrder(isSilent)
  }
  private getOrder(widgets: WidgetConfig[] = this.items) {
    return widgets.flatMap(({ id }) => (id ? [Number(id)] : []))
  }
  /** One order after the other, so that the latest stays. */
  private postOrder(isSilent: boolean, load = () => this.loadStored()) {
    this.ordering = this.ordering.then(async () => {
      this.isOrderSaved = await this.sendOrder(load).then(
        () => true,
        () => false, // the request layer has said why
      )
      if (this.isOrderSaved && !isSilent) tell('UI_ORDER_WIDGETS_SAVED')
    })
    return this.ordering
  }
  /** Moves only what was moved here: colleagues may have arranged the others meanwhile. */
  private async sendOrder(load: () => Promise<WidgetConfig[]>) {
    await readAnew(async () => {
      const wanted = this.getOrder()
      const joined = repeatMoves(this.knownOrder, wanted, this.getOrder(await load()))
      const orders = joined.map((id, index) => ({ id, order: index + 1 }))
      await sendFresh(() => this.page.service.postWidgetOrders(orders))
      this.knownOrder = wanted
    })
  }

  async deleteWidget(widget: EditedWidget) {
    const read = this.read.get(toRaw(widget))
    const seen = read && seeIn(read, () => this.loadStored(), toWidgetState)
    const question = {
      title: t('UI_DELETE_WIDGET'),
      subject: this.getTitle(widget),
      text: t('UI_SURE_DELETE_WIDGET_NOT_UNDONE'),
      button: warning('UI_DELETE_LABEL'),
    }
    if (!widget.id) return void ((await isConfirmed(question)) && this.drop(widget))
    await act(widget, 'removal', {
      question,
      seen,
      send: (state) => withdraw(this.page.service.deleteWidgetConfigs(widget, state)),
      settle: () => this.drop(widget),
      done: 'UI_WIDGET_DELETED',
      refused: () => this.renew(widget),
    })
  }

  /** Shows what a colleague has made of it, below what this person has changed and not saved. */
  private async renew(widget: EditedWidget) {
    const stored = await findIn(() => this.loadStored(), widget)
    if (!stored) return this.drop(widget)
    const changes = findChanges(this.getOrigin(widget), toSettings(widget))
    const now = toSettings(toEdited(this.page.service, stored))
    this.read.set(toRaw(widget), stored)
    this.origins.set(toRaw(widget), now)
    putSettings(widget, changes ? applyChanges(now, changes) : now)
  }

  duplicateWidget(widget: EditedWidget) {
    const positions = this.page.positions.toSorted((one, other) => one.position - other.position)
    const buttons = positions.map(({ position }) => ({
      label: this.getTranslatedPosition(position) + (position === this.position ? ` ${t('UI_CURRENT_ANCHOR')}` : ''),
      callback: () => void this.duplicateWidgetToPosition(widget, position),
    }))
    const text = t('UI_CHOOSE_ANCHOR_WHICH_WIDGET_COPIED')
    Alert.showActionSheet({ title: t('UI_DUPLICATE_WIDGET'), text, buttons })
  }

  async duplicateWidgetToPosition(widget: EditedWidget, position: number) {
    const name = this.getTranslatedPosition(position)
    const isSure = await isConfirmed({
      title: t('UI_DUPLICATE_WIDGET'),
      subject: this.getTitle(widget),
      text: t('UI_DUPLICATE_WIDGET_X', { name }),
      button: { label: t('QV_CAMPAIGN_DUPLICATE'), classes: ['bold'] },
      cancelButtonLabel: t('DIALOG_CANCEL'),
    })
    if (!isSure) return this.duplicateWidget(widget)
    await act(widget, 'copy', {
      send: () => this.post({ ...widget, id: null, order: this.getPlace(widget) + 1 }, position),
      settle: (answer) => {
        tell('UI_WIDGET_DUPLICATED')
        if (position !== this.position) return
        const added = this.open(answer)
        this.origins.set(added, toSettings(added))
        this.items.splice(this.getPlace(widget), 0, added)
        void this.saveWidgetsOrder()
      },
    })
  }

  async saveGlobalStyling() {
    const { service } = this.page
    await act(this.options, 'save', {
      send: () =>
        sendForm(this.options, async () =>
          this.store(this.options, this.toOptions(await service.getConfigs(this.position)), async (joined) => {
            await sendFresh(() => service.postConfigs(joined.styling, this.position))
            return joined
          }),
        ),
      done: (isStored) => isStored && 'UI_GLOBAL_STYLE_SAVED',
    })
    this.keepDraft()
  }

  getTranslatedPosition(position = this.position) {
    const { positions } = this.page
    return t((positions.find((each) => each.position === position) ?? positions.at(-1)!).name)
  }

  exportWidget(widget: EditedWidget) {
    return copy(toExport([widget]))
  }
  exportAllWidgets() {
    return copy(toExport(this.items))
  }
  exportWidgetStyle({ styling }: EditedWidget) {
    return copy(JSON.stringify(styling))
  }

  async importWidgets() {
    const label = 'UI_PASTE_EXPORT_ONE_SEVERAL_ELEMENTS'
    const added = await paste('UI_IMPORT_ONE_SEVERAL_ELEMENTS', label, (text) => readWidgets(text, this.page.service))
    if (!added) return
    this.place(added)
    this.openForm(this.unshiftWidgetOnList ? this.items[0] : this.items.at(-1))
    tell(['UI_X_ELEMENT_IMPORTED', { count: added.length }])
  }

  async importWidgetStyle(widget: EditedWidget) {
    const label = 'UI_PASTE_EXPORT_STYLE'
    const styling = await paste('UI_IMPORT_A_STYLE', label, (text) => readStyle(text, this.page.service, widget))
    if (!styling) return
    widget.styling = styling
    tell('UI_STYLE_IMPORTED')
  }

  private loadStored() {
    return this.page.service.getWidgetConfigs(this.position)
  }

  private getPlace(widget: EditedWidget) {
    return this.items.indexOf(widget) + 1
  }
  private number() {
    for (const [index, widget] of this.items.entries()) widget.order = index + 1
  }

  private place(added: EditedWidget[]) {
    this.items = this.unshiftWidgetOnList ? [...added, ...this.items] : [...this.items, ...added]
    this.number()
  }

  private drop(widget: EditedWidget) {
    this.items = this.items.filter((each) => each !== widget)
    if (this.current === widget) this.current = null
    this.number()
  }

  /** Returns the stored widget, also from servers that answer without it. */
  private async post(widget: WidgetConfig, position = this.position): Promise<WidgetConfig> {
    const { service } = this.page
    const answer = await service.postWidgetConfigs({ ...widget, position })
    this.isNamed = Boolean(answer?.id)
    if (answer?.id) return answer
    if (widget.id) return widget
    const known = this.items.map(({ id }) => Number(id))
    const added = (await service.getWidgetConfigs(position)).filter(
      ({ id, type }) => type === widget.type && !known.includes(Number(id)),
    )
    return added.sort((one, other) => Number(other.id) - Number(one.id))[0] ?? widget
  }

  private send(widget: EditedWidget) {
    return sendForm(widget, () => this.sendJoined(widget))
  }
  private async sendJoined(widget: EditedWidget) {
    const { service } = this.page
    const stored = widget.id ? await this.loadStored() : []
    const now = stored.find(({ id }) => Number(id) === Number(widget.id))
    if (widget.id && !now) {
      if (!(await isNewWanted())) return false
      widget.id = null
    }
    const writeId = widget.id ? {} : newWriteId()
    this.writeIds.set(toRaw(widget), writeId)
    this.keepDraft()
    return this.store(widget, now && toEdited(service, now), async (joined) => {
      const sent = { ...joined, ...writeId }
      const answer = await (now ? sendFresh(() => this.post(sent)) : this.post(sent))
      // Some servers don't say what they have stored.
      if (answer === sent) this.read.delete(toRaw(widget))
      else this.read.set(toRaw(widget), answer)
      const saved = toEdited(service, answer)
      const { fields: _fields, styling: _styling, order: _order, ...rest } = saved
      Object.assign(widget, rest)
      return saved
    })
  }

  /**
   * Stores what this person has changed on top of what colleagues have stored, and lets them go on typing meanwhile.
   * Returns whether it was stored: where a colleague has changed the same, they may rather go on.
   */
  private async store<Configured extends EditedWidget | Options>(
    configured: Configured,
    now: Configured | undefined,
    post: (joined: Configured) => Promise<Configured>,
  ) {
    const sent = toSettings(configured)
    const changes = findChanges(this.getOrigin(configured), sent)
    const subject = `widget ${this.draftId} ${'id' in configured ? configured.id : ''}`
    const joined = now ? await joinChanges(subject, toSettings(now), changes, () => getLabels(configured)) : sent
    if (!joined) return false
    const stored = toSettings(await post(withSettings(configured, joined)))
    const since = findChanges(sent, toSettings(configured))
    this.origins.set(toRaw(configured), stored)
    putSettings(configured, since ? applyChanges(stored, since) : stored)
    return true
  }
}

export type { WidgetEditor }
export const createEditor = (page: WidgetPage, position: number) =>
  reactive(new WidgetEditor(page, position)) as WidgetEditor
