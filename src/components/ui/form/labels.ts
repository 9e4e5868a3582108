import { t } from '@/core/translations/translate'
import type { FormField } from './fields'

/** What a form calls the members of its record. One whose parts are fields has the name of the first of them. */
export const readLabels = (fields: FormField[]): Record<string, string> =>
  Object.fromEntries(
    fields
      .flatMap(({ name, label, fields: inner = [] }) =>
        name ? [name.split('.')[0], name].map((member) => [member, t(label)]) : Object.entries(readLabels(inner)),
      )
      .toReversed(),
  )
