type Members = Record<string, unknown>

/** What a record holds under a name such as "period.start"; without a name, itself. */
export const readMember = (record: object, name: string): unknown =>
  name ? name.split('.').reduce<unknown>((value, part) => (value as Members | null)?.[part], record) : record

/** Writes it there, and makes what lies between. */
export function writeMember(record: object, name: string, value: unknown) {
  const parts = name.split('.')
  const last = parts.pop()!
  const holder = parts.reduce((inner, part) => (inner[part] ??= {}) as Members, record as Members)
  holder[last] = value
}
