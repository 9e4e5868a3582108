const isMissing = (value: unknown) => value === undefined || value === null || value === ''
const isRecord = (value: unknown): value is Record<string, unknown> => typeof value === 'object' && value !== null

/** The server gives these by itself. */
const isOwn = (name: string) => /^(id|position|hard_name)$|_at$/.test(name)

/** Whether all that comes back of a record is as it was sent. What was left open, the server may have settled. */
export function isAsSent(sent: unknown, stored: unknown): boolean {
  if (isMissing(sent) || stored === undefined) return true
  if (Array.isArray(sent)) {
    const entries = Array.isArray(stored) ? stored : []
    return sent.length === entries.length && sent.every((entry, index) => isAsSent(entry, entries[index]))
  }
  if (isRecord(sent) && isRecord(stored)) {
    if (sent.id && stored.id) return `${sent.id}` === `${stored.id}`
    return Object.entries(sent).every(([name, member]) => isOwn(name) || isAsSent(member, stored[name]))
  }
  if (isRecord(sent) || isRecord(stored)) return !Object.keys(Object(sent)).length
  return `${sent}`.trim() === `${stored ?? ''}`.trim() || Number(sent) === Number(stored)
}
