import { markRaw, reactive, toRaw } from 'vue'
import { Alert } from '@/core/alert/alert'
import { isConfirmed, tell, warning } from '@/core/alert/questions'
import { t } from '@/core/translations/translate'
import { act } from '@/services/actions'
import type { SpringboardConfig, WidgetConfig, WidgetFieldDefinition } from '@/services/springboard/widgets/records'
import { isChangedSince, joinEntries, takeSnapshot, toEdited, type EditedWidget, type Snapshot } from './editedWidget'
import type { WidgetPage } from './pages'
import { copy, paste, readStyle, readWidgets, toExport } from './transfer'

type Options = SpringboardConfig & { styling: WidgetFieldDefinition[] }
type Part = 'fields' | 'styling'
const parts: Part[] = ['fields', 'styling']
const nothing: Record<Part, Snapshot> = { fields: new Map(), styling: new Map() }
const takeSnapshots = ({ fields, styling }: Pick<EditedWidget, Part>): Record<Part, Snapshot> => ({
  fields: takeSnapshot(fields),
  styling: takeSnapshot(styling),
})

/** The widgets of one position, as somebody arranges and changes them. */
class WidgetEditor {
  items: EditedWidget[] = []
  options: Options = { styling: [] }
  /** The one whose form is open. */
  current: EditedWidget | null = null
  selectedOrganizationalUnitFilter: number | null = null
  selectedWidgetType: string | null = null
  unshiftWidgetOnList = false

  /** Each widget as the server has it. A new one has no entry. */
  private readonly origins = markRaw(new WeakMap<object, Record<Part, Snapshot>>())
  private optionsOrigin = markRaw<Snapshot>(new Map())
  private ordering = Promise.resolve()
  private isOrderSaved = true

  constructor(
    readonly page: WidgetPage,
    readonly position: number,
  ) {
    markRaw(page)
  }

  async load() {
    const { service } = this.page
    const [stored, options] = await Promise.all([
      service.getWidgetConfigs(this.position),
      service.getConfigs(this.position),
    ])
    this.items = (stored ?? []).map((widget) => toEdited(service, widget))
    for (const widget of this.items) this.keepOrigin(widget)
    this.options = service.mergeSpringboardWithDefaultConfigs(options) as Options
    this.optionsOrigin = markRaw(takeSnapshot(this.options.styling))
    const entries = this.items.flatMap(({ fields, styling }) => [...fields, ...styling])
    for (const { special, value } of entries) if (special === 'colors') service.addColor(value)
    return true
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

  isChanged(widget: EditedWidget) {
    const origin = this.origins.get(toRaw(widget))
    return !origin || parts.some((part) => widget[part].some((entry) => isChangedSince(origin[part], entry)))
  }

  hasChanges() {
    const isStyled = this.options.styling.some((entry) => isChangedSince(this.optionsOrigin, entry))
    return isStyled || this.items.some((widget) => this.isChanged(widget))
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
    this.current = this.current === widget ? null : widget
  }

  async saveWidget(widget: EditedWidget) {
    const isNew = !widget.id
    const isSaved = await act(widget, 'save', {
      send: async () => this.send(widget, widget.id ? await this.loadStored() : []),
      done: 'Le widget a bien été sauvegardé',
    })
    if (isSaved && isNew) await this.saveWidgetsOrder(true)
  }

  /** Those that nobody has changed are stored already. */
  async saveAllWidgets() {
    await act(this, 'save', {
      send: async () => {
        const changed = this.items.filter((widget) => this.isChanged(widget))
        const hasNew = changed.some(({ id }) => !id)
        const stored = changed.length ? await this.loadStored() : []
        // One after the other: new ones get their places in this order.
        let areSaved = true
        for (const widget of changed) {
          const isSaved = await act(widget, 'save', { send: () => this.send(widget, stored) })
          areSaved &&= isSaved
        }
        if (hasNew) await this.saveWidgetsOrder(true)
        return areSaved
      },
      settle: (areSaved) => areSaved && tell('Les widgets ont bien été sauvegardés'),
    })
  }

  /** One order after the other, so that the latest stays. */
  saveWidgetsOrder(isSilent = false) {
    this.number()
    this.ordering = this.ordering.then(async () => {
      const orders = this.items.flatMap(({ id, order }) => (id ? [{ id, order: order! }] : []))
      this.isOrderSaved = await this.page.service.postWidgetOrders(orders).then(
        () => true,
        () => false, // the request has told it
      )
      if (this.isOrderSaved && !isSilent) tell("L'ordre des widgets a été sauvegardé !", 3000)
    })
    return this.ordering
  }

  /** An order that didn't get through is sent once more. */
  leave() {
    if (!this.isOrderSaved) void this.saveWidgetsOrder()
  }

  async deleteWidget(widget: EditedWidget) {
    const isSure = await isConfirmed({
      title: t('Supprimer ce widget ?'),
      text: t('Etes-vous sûr(e) de vouloir supprimer ce widget ? Cette action est irréversible.'),
      button: warning('Supprimer'),
    })
    if (!isSure) return
    if (!widget.id) return this.drop(widget)
    await act(widget, 'removal', {
      send: () => this.page.service.deleteWidgetConfigs(widget),
      settle: () => this.drop(widget),
      done: 'Le widget a bien été supprimé',
    })
  }

  duplicateWidget(widget: EditedWidget) {
    const buttons = this.page.positions.map(({ position }) => ({
      label: this.getTranslatedPosition(position) + (position === this.position ? ` ${t('(ancre actuelle)')}` : ''),
      callback: () => void this.duplicateWidgetToPosition(widget, position),
    }))
    const text = t("Choisissez l'ancre vers laquelle dupliquer ce widget")
    Alert.showActionSheet({ title: t('Dupliquer un widget'), text, buttons })
  }

  async duplicateWidgetToPosition(widget: EditedWidget, position: number) {
    const name = this.getTranslatedPosition(position)
    const isSure = await isConfirmed({
      title: t('Dupliquer un widget'),
      text: t('Êtes-vous sûr de vouloir dupliquer ce widget vers {{ name }} ?', { name }),
      button: { label: t('QV_CAMPAIGN_DUPLICATE'), classes: ['bold'] },
      cancelButtonLabel: t('DIALOG_CANCEL'),
    })
    if (!isSure) return this.duplicateWidget(widget)
    const { service } = this.page
    await act(widget, 'copy', {
      send: () => service.postWidgetConfigs({ ...widget, id: null, order: this.getPlace(widget) + 1, position }),
      settle: (answer) => {
        tell('Le widget a bien été dupliqué !', 2500)
        if (position !== this.position) return
        this.items.splice(this.getPlace(widget), 0, toEdited(service, answer))
        this.keepOrigin(this.items[this.getPlace(widget)])
        void this.saveWidgetsOrder(true)
      },
    })
  }

  async saveGlobalStyling() {
    const { service } = this.page
    await act(this.options, 'save', {
      send: async () => {
        const stored = service.mergeSpringboardWithDefaultConfigs(await service.getConfigs(this.position)).styling!
        const styling = joinEntries(this.options.styling, this.optionsOrigin, stored)
        const sent = takeSnapshot(this.options.styling)
        await service.postConfigs(styling, this.position)
        this.optionsOrigin = markRaw(takeSnapshot(styling))
        takeOver(this.options.styling, sent, styling)
      },
      done: 'Le style global a bien été sauvegardé',
    })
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
    const label = "Coller le résultat d'un export d'un ou plusieurs éléments"
    const added = await paste('Importer un ou des éléments', label, (text) => readWidgets(text, this.page.service))
    if (!added) return
    this.place(added)
    this.current = this.unshiftWidgetOnList ? this.items[0] : this.items.at(-1)!
    tell(t('{{ count }} élément(s) importé(s) avec succès !', { count: added.length }), 2500)
  }

  async importWidgetStyle(widget: EditedWidget) {
    const label = "Coller le résultat de l'export d'un style"
    const styling = await paste('Importer un style', label, (text) => readStyle(text, this.page.service, widget))
    if (!styling) return
    widget.styling = styling
    tell('Style importé avec succès !', 2500)
  }

  private loadStored() {
    return this.page.service.getWidgetConfigs(this.position)
  }

  private keepOrigin(widget: EditedWidget) {
    this.origins.set(toRaw(widget), takeSnapshots(widget))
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

  /** Colleagues may have changed other settings of it meanwhile, and its owner may go on typing. */
  private async send(widget: EditedWidget, stored: WidgetConfig[]) {
    const { service } = this.page
    const known = stored.find(({ id }) => Number(id) === Number(widget.id))
    const now = known && toEdited(service, known)
    const origin = this.origins.get(toRaw(widget)) ?? nothing
    const join = (part: Part) => (now ? joinEntries(widget[part], origin[part], now[part]) : widget[part])
    const sent = takeSnapshots(widget)
    const body = { ...widget, fields: join('fields'), styling: join('styling'), position: this.position }

    const saved = toEdited(service, await service.postWidgetConfigs(body))
    const { fields, styling, order: _order, ...rest } = saved
    Object.assign(widget, rest)
    this.origins.set(toRaw(widget), takeSnapshots({ fields, styling }))
    takeOver(widget.fields, sent.fields, fields)
    takeOver(widget.styling, sent.styling, styling)
  }
}

/** Shows what is stored, but for what somebody has changed since it was sent. */
function takeOver(entries: WidgetFieldDefinition[], sent: Snapshot, stored: WidgetFieldDefinition[]) {
  for (const entry of entries) {
    const now = stored.find(({ key }) => key === entry.key)
    if (!now || isChangedSince(sent, entry) || JSON.stringify(now.value) === JSON.stringify(entry.value)) continue
    entry.value = now.value
  }
}

export type { WidgetEditor }
export const createEditor = (page: WidgetPage, position: number) =>
  reactive(new WidgetEditor(page, position)) as WidgetEditor
