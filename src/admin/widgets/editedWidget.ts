import type { FieldLabels } from '@/components/ui/editing/joinChanges'
import { toReadable } from '@/components/ui/editing/values'
import { t } from '@/core/translations/translate'
import { copyRecord } from '@/services/copyRecord'
import { getDefault, type BaseWidgets } from '@/services/widgets/settings/baseWidgets'
import { isApplicable } from '@/services/widgets/settings/conditions'
import type { KeyValue, WidgetConfig, WidgetFieldDefinition } from '@/services/widgets/settings/records'

/** A widget with all settings of its kind, each with its value. */
export interface EditedWidget extends WidgetConfig {
  fields: WidgetFieldDefinition[]
  styling: WidgetFieldDefinition[]
}

/** Widgets, and the look of a whole position. */
type Configured = Partial<Pick<EditedWidget, 'fields' | 'styling'>>
/** The values of all settings, by their place: "fields/title". */
export type Settings = Record<string, unknown>

const parts = ['fields', 'styling'] as const
const listEntries = (configured: Configured) =>
  parts.flatMap((part) => (configured[part] ?? []).map((entry) => ({ path: `${part}/${entry.key}`, entry })))

export const toSettings = (configured: Configured): Settings =>
  copyRecord(Object.fromEntries(listEntries(configured).map(({ path, entry }) => [path, entry.value])))

/** Writes only the values that differ, so that the others aren't drawn again. */
export function putSettings(configured: Configured, settings: Settings) {
  for (const { path, entry } of listEntries(configured))
    if (path in settings && JSON.stringify(settings[path]) !== JSON.stringify(entry.value))
      entry.value = copyRecord(settings[path])
}

export function withSettings<Kind extends Configured>(configured: Kind, settings: Settings): Kind {
  const copy = copyRecord(configured)
  putSettings(copy, settings)
  return copy
}

/** Completes each row with all settings that it can have. An empty list gets a first row to fill in. */
function fillRows({ fields = [], value }: WidgetFieldDefinition, isImported: boolean) {
  const rows = (Array.isArray(value) && value.length ? value : [[]]) as KeyValue[][]
  return rows.map((row) =>
    fields.map((definition) => {
      const stored = Array.isArray(row) ? row.find((entry) => entry?.key === definition.key) : undefined
      const isKept = !(isImported && definition.ignoreFromImport)
      return { ...definition, value: (isKept ? stored?.value : undefined) ?? getDefault(definition) }
    }),
  )
}

export function toEdited(service: BaseWidgets, stored: WidgetConfig, isImported = false): EditedWidget {
  const merged = service.mergeWithDefaultConfigs(stored, isImported)
  const fields = ((merged.fields ?? []) as WidgetFieldDefinition[]).map((entry) =>
    entry.special === 'repeater' ? { ...entry, value: fillRows(entry, isImported) } : entry,
  )
  return { ...merged, fields, styling: (merged.styling ?? []) as WidgetFieldDefinition[] }
}

/** The settings without which a kind leads nowhere, or shows nothing. Everybody meets it all the same. */
const targets: Record<string, string[]> = {
  link: ['link'],
  externalLink: ['link'],
  action: ['feeds', 'category'],
  button: ['feeds', 'category'],
  shortcut: ['feed', 'category', 'tag', 'link', 'androidPackageName', 'playStoreLink'],
}
/** Those of an entry within a list. In a menu, each kind has settings of its own. */
const rowTargets = [
  ...targets.shortcut,
  ...Object.entries(targets).flatMap(([type, keys]) => keys.map((key) => `repeater-${type}-${key}`)),
]
const contents: Record<string, string[]> = {
  category: ['category'],
  sharedDocument: ['category'],
  ambassador: ['ambassador'],
  image: ['image'],
  rss: ['link'],
  iframe: ['link'],
  posts: ['feeds', 'tag'],
  campaigns: ['campaigns'],
  blogArticles: ['categoryBlogArticle', 'blogArticles'],
  calendar: ['categories', 'feeds'],
}

/** The place of such a setting that is empty, and what comes of it. */
export function findLack({ type, fields }: EditedWidget) {
  const keys = targets[type] ?? contents[type] ?? []
  const isEmpty = (entry: WidgetFieldDefinition, around: WidgetFieldDefinition[], sought: string[]) =>
    sought.includes(entry.key) && isApplicable(entry, around) && ![entry.value].flat()[0]
  const hasEmptyRow = ({ value }: WidgetFieldDefinition) =>
    (value as WidgetFieldDefinition[][]).some((row) => row.some((entry) => isEmpty(entry, row, rowTargets)))
  const index = fields.findIndex((entry) =>
    entry.special === 'repeater' ? hasEmptyRow(entry) : isEmpty(entry, fields, keys),
  )
  const isLink = type in targets || fields[index]?.special === 'repeater'
  return index < 0 ? null : { index, words: isLink ? 'UI_LEADS_NOWHERE' : 'UI_SHOWS_NOTHING' }
}

/** A value in words, for whoever has to choose between two versions of a setting. */
function describe({ special, values }: WidgetFieldDefinition, value: unknown) {
  if (special === 'image') return value ? t('CAROUSEL_IMAGE_LABEL') : toReadable(null)
  if (special === 'repeater')
    return toReadable(((value ?? []) as KeyValue[][]).flat().flatMap((entry) => entry.value ?? []))
  return toReadable(values?.find((each) => each.value === value)?.name ?? value)
}

export const getLabels = (configured: Configured): FieldLabels =>
  Object.fromEntries(
    listEntries(configured).map(({ path, entry }) => [
      path,
      { text: t(entry.name), show: (value: unknown) => describe(entry, value) },
    ]),
  )
