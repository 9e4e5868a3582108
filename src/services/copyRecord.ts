import { toRaw } from 'vue'

/** Copies a record to edit it without changing what the screen shows. Dates and files are not copied. */
export function copyRecord<Record>(record: Record): Record {
  const source = toRaw(record)
  if (Array.isArray(source)) return source.map(copyRecord) as Record
  if (!source || Object.getPrototypeOf(source) !== Object.prototype) return source
  return Object.fromEntries(Object.entries(source).map(([key, value]) => [key, copyRecord(value)])) as Record
}
