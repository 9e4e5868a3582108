import type { WidgetConfig } from './records'

type Seen = Pick<WidgetConfig, 'type' | 'fields' | 'organizational_units'>

/** What the deletion of a widget rests on: its kind, its texts and addresses, and who sees it. */
export const toWidgetState = ({ type, fields = [], organizational_units: units }: Seen) => [
  type,
  fields.filter(({ value }) => typeof value === 'string' && /\D/.test(value)).map(({ key, value }) => [key, value]),
  (units ?? []).map(({ id }) => id),
]
