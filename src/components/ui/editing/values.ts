/*
 * Turns two stored versions of a field into texts that a person can compare. `showBoth` reads each
 * with the label's own `show`, or with `toReadable`, which calls itself for lists and nested
 * records. Both texts then pass through `skipSame`, which drops a long common beginning.
 */
import { toMoment } from '@/core/moments'
import { t } from '@/core/translations/translate'
import { nameLinks } from '@/presentation/html/nameLinks'
import { striptags } from '@/presentation/text'

/** What a field is called, and how its value reads where it is stored in another form than people see. */
export type Label = string | { text: string; show: (value: unknown) => string }

const nothing = '–'
const nameKeys = ['full_name', 'name', 'title', 'label', 'custom_name', 'username']
const isDate = /^\d{4}-\d\d-\d\d[T ]\d\d:\d\d/

/** A stored value as people read it. */
export function toReadable(value: unknown): string {
  if (value instanceof Date || (typeof value === 'string' && isDate.test(value))) return toMoment(value).format('LLL')
  if (typeof value === 'boolean') return t(value ? 'DIALOG_YES' : 'DIALOG_NO')
  // Only `<` followed by a letter counts as markup, so "a < b" is merely trimmed.
  if (typeof value === 'string') return (/<[a-z]/i.test(value) ? striptags(nameLinks(value)) : value.trim()) || nothing
  if (typeof value !== 'object' || !value) return `${value ?? nothing}`
  if (Array.isArray(value)) return value.map(toReadable).join(', ') || nothing
  const record = value as Record<string, unknown>
  if (record.first_name) return `${record.first_name} ${record.last_name ?? ''}`.trim()
  // The order of `nameKeys` decides: a record with both `name` and `title` reads as its `name`.
  const name = nameKeys.map((key) => record[key]).find((each) => typeof each === 'string' && each)
  const parts = Object.values(record).filter((each) => each !== null && each !== undefined && each !== '')
  return (name as string) || parts.map(toReadable).join(', ') || nothing
}

const context = 60

/** Two long texts that begin alike are shown from where they part. */
function skipSame(own: string, theirs: string) {
  let same = 0
  while (same < own.length && own[same] === theirs[same]) same++
  // With 200 equal characters the cut falls on the last space up to position 140, leaving at least
  // 60 of them as context. Up to 120, or without such a space, both texts stay whole.
  const start = same > 2 * context ? own.lastIndexOf(' ', same - context) : 0
  return start > 0 ? [`…${own.slice(start)}`, `…${theirs.slice(start)}`] : [own, theirs]
}

export function showBoth(label: Label | undefined, values: { own: unknown; theirs: unknown }) {
  const { text, show } = typeof label === 'object' ? label : { text: label ?? t('UI_OTHER_FIELD'), show: toReadable }
  const [own, theirs] = skipSame(show(values.own), show(values.theirs))
  return { label: text, own, theirs }
}
