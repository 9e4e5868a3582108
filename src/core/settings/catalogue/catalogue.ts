/*
 * Turns tables of rows into groups of settings that a screen can show and edit. Each call of
 * `createCatalogue` builds new entries and translates their labels anew, so the texts follow the
 * language of that moment.
 */
import { t } from '@/core/translations/translate'
import { application } from './application'
import { features } from './features'
import { personal } from './personal'
import type { Choice, GroupTable, SettingEntry, SettingsGroup } from './records'
import { rules } from './rules'

const onOff: Choice[] = [
  { label: 'DISABLE', value: 0 },
  { label: 'ENABLE', value: 1 },
]

const translate = (choices: Choice[]) => choices.map(({ label, value }) => ({ label: t(label), value }))

function createGroup({ rows, ...group }: GroupTable): SettingsGroup {
  // These defaults replace only `undefined`: a `value` of null stays null. A row without a type is
  // a switch and gets `onOff`; "multi_select" gets its own choices, "integer" none.
  const settings = rows.map(([name, label, { value = 0, choices = [], ...marks } = {}]): SettingEntry => {
    const offersChoices = !marks.type || marks.type.endsWith('select')
    return {
      ...marks,
      name,
      label: t(label, { total: 'N' }),
      value: typeof value === 'function' ? value() : value,
      ...(offersChoices && { choices: translate(marks.type ? choices : onOff) }),
      ...(marks.type === 'datetime' && { format: '' }),
      ...(group.manageableOnly && { manageableOnly: true }),
    }
  })
  return { ...group, title: t(group.title), settings }
}

/** Every setting that administrators or users may change, with its default, in the current language. */
export const createCatalogue = () => [application, ...features, ...rules, personal].map(createGroup)
