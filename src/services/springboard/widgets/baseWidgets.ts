import type { Cache } from '@/core/cache'
import { Http } from '@/core/http'
import type { KeyValue, SpringboardConfig, WidgetConfig, WidgetFieldDefinition, WidgetKind } from './records'

type WithFields = Pick<WidgetConfig, 'fields'>
type WithStyling = Pick<WidgetConfig, 'styling'> | null | undefined

function valueOf<Value>(entries: KeyValue[] | undefined, key: string, otherwise: Value) {
  const entry = Array.isArray(entries) ? entries.find((each) => each.key === key) : undefined
  return (entry?.value ?? otherwise) as Value
}

function firstOf<Value>(value: Value | Value[], otherwise: Value) {
  if (!value) return otherwise
  return Array.isArray(value) ? value[0] : value
}

/** What the services of the springboard's and of the navigation bar's widgets have in common. */
export abstract class BaseWidgets {
  constructor(
    private readonly type: 'homepage' | 'navbar',
    private readonly defaultPosition: number,
    private readonly cache: Cache,
    private readonly widgets: WidgetKind[],
  ) {}

  /** The settings of a whole position. */
  abstract getSpringboardFieldsConfigs(): WidgetFieldDefinition[]

  getWidgets() {
    return this.widgets
  }

  getWidgetFieldsConfigsByType(type: string) {
    return this.widgets.find((widget) => widget.type === type)
  }

  /** Every setting of the widget's kind, with the stored value or the default. */
  mergeWithDefaultConfigs(stored: WidgetConfig): WidgetConfig {
    const kind = this.getWidgetFieldsConfigsByType(stored.type)
    if (!kind) return stored
    return {
      ...kind,
      ...stored,
      fields: fillIn(kind.fields, stored.fields),
      styling: fillIn(kind.styling, stored.styling),
    }
  }

  mergeSpringboardWithDefaultConfigs(stored?: SpringboardConfig | null): SpringboardConfig {
    return { ...stored, styling: fillIn(this.getSpringboardFieldsConfigs(), stored?.styling) }
  }

  getWidgetFieldValueForKey<Value>(widget: WithFields, key: string, otherwise: Value | null = null) {
    return valueOf(widget.fields, key, otherwise)
  }

  getWidgetFieldFirstValueForKey<Value>(widget: WithFields, key: string, otherwise: Value | null = null) {
    return firstOf<Value | null>(valueOf(widget.fields, key, otherwise), otherwise)
  }

  getWidgetStyleValueForKey<Value>(widget: WithStyling, key: string, otherwise: Value | null = null) {
    return valueOf(widget?.styling, key, otherwise)
  }

  getWidgetStyleFirstValueForKey<Value>(widget: WithStyling, key: string, otherwise: Value | null = null) {
    return firstOf<Value | null>(valueOf(widget?.styling, key, otherwise), otherwise)
  }

  /** The widgets that are meant for the signed-in person, in their order. */
  getUserWidgetConfigs(position = this.defaultPosition) {
    return Http.get<WidgetConfig[]>(`/${this.type}/widget/user/configs`, { params: { position } })
  }

  /** The person has seen what a badge tells, or, with `reset`, has not seen something new yet. */
  postCleanBadge({ fromRealizations = false, reset = false } = {}) {
    const route = fromRealizations ? 'openRealizations' : 'openMissions'
    const body = { route, fromRealizations, reset }
    return Http.post('/navbars/clean/badge', body)
  }

  resetCache() {
    this.cache.removeAll()
  }
}

const fillIn = (definitions: WidgetFieldDefinition[], stored?: KeyValue[]) =>
  definitions.map((definition) => ({ ...definition, value: valueOf(stored, definition.key, definition.value) }))
