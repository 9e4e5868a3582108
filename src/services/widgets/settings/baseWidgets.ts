import { reactive } from 'vue'
import { list, maybe } from '@/core/answerShapes'
import { getCache } from '@/core/cache'
import { apiPath, Http, type RequestOptions } from '@/core/http'
import { color } from '@/core/pictures'
import { t } from '@/core/translations/translate'
import {
  springboardConfigShape,
  widgetConfigShape,
  widgetHistoryStatsShape,
  type KeyValue,
  type SpringboardConfig,
  type WidgetConfig,
  type WidgetFieldDefinition,
  type WidgetKind,
} from './records'

type WidgetPageType = 'homepage' | 'navbar'
type WithFields = Pick<WidgetConfig, 'fields'>
type WithStyling = Pick<WidgetConfig, 'styling'> | null | undefined

const cache = getCache('widgets')
const write = { changes: ['widgets'] } satisfies RequestOptions

/** Of the page: the palette for all widgets. Colours that a widget uses are added. */
const colors = reactive([
  ...['transparent', '#FFFFFF', '#263C8A', '#D44627', '#2E4453', '#F4DA49', '#E9A03B', '#245865', '#251C34'],
])

function valueOf<Value>(entries: KeyValue[] | undefined, key: string, otherwise: Value) {
  const entry = Array.isArray(entries) ? entries.find((each) => each.key === key) : undefined
  return (entry?.value ?? otherwise) as Value
}

/** A colour that asks for a picture counts as none. */
const readAs = <Value>(key: string, value: Value | null, otherwise: Value | null) =>
  /color$/i.test(key) ? ((color.read(value) ?? otherwise) as Value | null) : value

function firstOf<Value>(value: Value | Value[], otherwise: Value) {
  if (!value) return otherwise
  return Array.isArray(value) ? value[0] : value
}

const toStored = (entries: KeyValue[] = []) => entries.map(({ key, value }) => ({ key, value }))

/** The common part of the services for the widgets of the springboard and of the navigation bar. */
export abstract class BaseWidgets {
  protected widgets: WidgetKind[] = []

  constructor(
    private readonly type: WidgetPageType,
    private readonly defaultPosition: number,
  ) {}

  /** The settings of a position as a whole. */
  abstract getSpringboardFieldsConfigs(): WidgetFieldDefinition[]

  /** The colours that every colour field offers. */
  getColors() {
    return colors
  }

  addColor(color: unknown) {
    if (typeof color === 'string' && color && !colors.includes(color)) colors.push(color)
  }

  /** Returns the widget with all settings of its kind: the stored values, and defaults for the rest. */
  mergeWithDefaultConfigs(stored: WidgetConfig, fromImport = false): WidgetConfig {
    const kind = this.getWidgetFieldsConfigsByType(stored.type)
    if (!kind) return stored
    return {
      ...kind,
      ...stored,
      fields: fillIn(kind.fields, stored.fields, fromImport),
      styling: fillIn(kind.styling, stored.styling, fromImport),
    }
  }

  mergeSpringboardWithDefaultConfigs(stored?: SpringboardConfig | null): SpringboardConfig {
    return { ...stored, styling: fillIn(this.getSpringboardFieldsConfigs(), stored?.styling) }
  }

  getWidgetFieldsConfigsByType(type: string) {
    return this.widgets.find((widget) => widget.type === type)
  }

  getWidgetFieldValueForKey<Value>(widget: WithFields, key: string, otherwise: Value | null = null) {
    return readAs(key, valueOf(widget.fields, key, otherwise), otherwise)
  }

  getWidgetFieldFirstValueForKey<Value>(widget: WithFields, key: string, otherwise: Value | null = null) {
    return firstOf<Value | null>(valueOf(widget.fields, key, otherwise), otherwise)
  }

  getWidgetStyleValueForKey<Value>(widget: WithStyling, key: string, otherwise: Value | null = null) {
    return readAs(key, valueOf(widget?.styling, key, otherwise), otherwise)
  }

  getWidgetStyleFirstValueForKey<Value>(widget: WithStyling, key: string, otherwise: Value | null = null) {
    return firstOf<Value | null>(valueOf(widget?.styling, key, otherwise), otherwise)
  }

  /** The kinds of widgets. */
  getWidgets() {
    return this.widgets
  }

  /** Nothing where nobody has chosen a look. With `mayBeKnown`, an answer of the last minutes can be used. */
  getConfigs(position = this.defaultPosition, mayBeKnown = false) {
    const options = { params: { position }, cache: mayBeKnown && cache, reads: maybe(springboardConfigShape) }
    return Http.get(apiPath`/${this.type}/configs`, options)
  }

  getAllConfigs() {
    return Http.get(apiPath`/${this.type}/all/configs`, { reads: list(springboardConfigShape) })
  }

  postConfigs(styling: KeyValue[], position = this.defaultPosition) {
    return Http.post(apiPath`/${this.type}s/configs`, { styling, position }, { ...write, doubles: false })
  }

  /** All widgets of a position, for administrators. */
  getWidgetConfigs(position = this.defaultPosition) {
    return Http.get(apiPath`/${this.type}/widget/configs`, { params: { position }, reads: list(widgetConfigShape) })
  }

  /** The widgets that the signed-in person can see, in their order. Every feed has the same ones beside it. */
  getUserWidgetConfigs(position = this.defaultPosition, mayBeKnown = false) {
    return Http.get(apiPath`/${this.type}/widget/user/configs`, {
      params: { position },
      cache: mayBeKnown && cache,
      reads: list(widgetConfigShape),
    })
  }

  /** Removes a badge once the person has seen what it is about. `reset` shows it again. */
  postCleanBadge({ fromRealizations = false, reset = false } = {}) {
    const route = fromRealizations ? 'openRealizations' : 'openMissions'
    const body = { route, fromRealizations, reset }
    return Http.post('/navbars/clean/badge', body, { mayRepeat: true })
  }

  /** Creates the widget if it has no id. */
  postWidgetConfigs(widget: WidgetConfig) {
    const { name, fields, styling } = widget
    const body = { ...widget, name: name && t(name), fields: toStored(fields), styling: toStored(styling) }
    return Http.post(apiPath`/${this.type}s/widgets/configs`, body, {
      ...write,
      doubles: !widget.id,
      reads: widgetConfigShape,
    })
  }

  postWidgetOrders(orders: { id: number; order: number }[]) {
    return Http.post(apiPath`/${this.type}s/widgets/orders`, { orders }, { ...write, doubles: false })
  }

  deleteWidgetConfigs({ id }: WidgetConfig, seen?: string) {
    return Http.delete(apiPath`/${this.type}s/${id}/widget/configs`, { ...write, seen })
  }

  /** Counts a click on the widget. */
  postWidgetHistory({ id }: WidgetConfig, type: WidgetPageType) {
    return Http.post('/widgets/history', { widgetId: id, type }, { mayRepeat: true })
  }

  getwidgetHistoryStats({ id }: WidgetConfig) {
    return Http.get(apiPath`/${this.type}/widgets/history/${id}`, { reads: widgetHistoryStatsShape })
  }
}

/** What a setting begins with. A title begins with the name of its kind, in the words of who makes it. */
export const getDefault = ({ key, value }: WidgetFieldDefinition) =>
  /(^|-)title$/.test(key) && typeof value === 'string' ? t(value) : value

const fillIn = (definitions: WidgetFieldDefinition[], stored?: KeyValue[], fromImport = false) =>
  definitions.map((definition) => {
    const { key, migrateFromKey, ignoreFromImport } = definition
    const value = getDefault(definition)
    if (fromImport && ignoreFromImport) return { ...definition, value }
    const otherwise = migrateFromKey ? valueOf(stored, migrateFromKey, value) : value
    return { ...definition, value: valueOf(stored, key, otherwise) }
  })
