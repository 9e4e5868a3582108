import { toRaw } from 'vue'

/** A record to change without touching the one on the screen. Dates and files stay the same objects. */
export function copyRecord<Record>(record: Record): Record {
  const source = toRaw(record)
  if (Array.isArray(source)) return source.map(copyRecord) as Record
  if (!source || Object.getPrototypeOf(source) !== Object.prototype) return source
  return Object.fromEntries(Object.entries(source).map(([key, value]) => [key, copyRecord(value)])) as Record
}
