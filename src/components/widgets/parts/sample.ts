import type { WidgetConfig } from '@/services/widgets/settings/records'
import { Widgets } from '@/services/widgets/settings/widgets'

type Values = Record<string, unknown>
const toList = (values: Values) => Object.entries(values).map(([key, value]) => ({ key, value }))

let id = 0

/** A widget for the gallery and for tests: `sample('text', { text: '…' }, { bgColor: '#FFFFFF' })`. */
export const sample = (type: string, fields: Values = {}, styling: Values = {}): WidgetConfig =>
  Widgets.mergeWithDefaultConfigs({ id: --id, type, fields: toList(fields), styling: toList(styling) })
