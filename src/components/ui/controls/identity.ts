import { toRaw } from 'vue'

const numbers = new WeakMap<object, number>()
let last = 0

/** A key for `v-for` that follows a record wherever it goes, also one that has no id yet. */
export function getIdentity(item: unknown): string | number {
  const raw = toRaw(item)
  if (typeof raw !== 'object' || raw === null) return String(raw)
  const known = numbers.get(raw)
  if (known) return known
  numbers.set(raw, ++last)
  return last
}
