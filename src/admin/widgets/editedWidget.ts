import type { BaseWidgets } from '@/services/springboard/widgets/baseWidgets'
import type { KeyValue, WidgetConfig, WidgetFieldDefinition } from '@/services/springboard/widgets/records'

/** A widget with all settings of its kind, each with its value. */
export interface EditedWidget extends WidgetConfig {
  fields: WidgetFieldDefinition[]
  styling: WidgetFieldDefinition[]
}

/** Values as they were, by key. */
export type Snapshot = Map<string, string | undefined>
export const takeSnapshot = (entries: KeyValue[]): Snapshot =>
  new Map(entries.map(({ key, value }) => [key, JSON.stringify(value)]))

export const isChangedSince = (before: Snapshot, { key, value }: KeyValue) => JSON.stringify(value) !== before.get(key)

/** Every row with all settings that a row can have; without any, a first one to fill in. */
function fillRows({ fields = [], value }: WidgetFieldDefinition, isImported: boolean) {
  const rows = (Array.isArray(value) && value.length ? value : [[]]) as KeyValue[][]
  return rows.map((row) =>
    fields.map((definition) => {
      const stored = Array.isArray(row) ? row.find((entry) => entry?.key === definition.key) : undefined
      const isKept = !(isImported && definition.ignoreFromImport)
      return { ...definition, value: (isKept ? stored?.value : undefined) ?? definition.value }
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

/** What this person has changed since, on top of what is stored by now. */
export const joinEntries = <Entry extends KeyValue>(entries: Entry[], before: Snapshot, stored: KeyValue[]): Entry[] =>
  entries.map((entry) => {
    const now = stored.find(({ key }) => key === entry.key)
    return now && !isChangedSince(before, entry) ? { ...entry, value: now.value } : entry
  })
