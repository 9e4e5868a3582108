/** `message` and `error` are texts or translation keys that the client shows. */
interface RefusalBody {
  message?: string
  error?: string
  [more: string]: unknown
}

export class Refusal extends Error {
  constructor(
    readonly status: number,
    readonly body: RefusalBody,
  ) {
    super(body.message ?? body.error ?? String(status))
  }
}

/** Ends the request: `refuse(404)`, `refuse(409, { channel })`, `refuse(400, { error: 'SOME_KEY' })`. */
export function refuse(status: number, body?: RefusalBody): never {
  throw new Refusal(status, body ?? { message: defaultMessages[status] ?? 'Refused' })
}

const defaultMessages: Record<number, string> = {
  400: 'Invalid request',
  401: 'Not signed in',
  403: 'Access denied',
  404: 'Not found',
  409: 'Exists already',
  418: 'Nobody is signed in',
}

/** Returns the record, or ends the request with 404. */
export function found<T>(record: T | null | undefined): T {
  return record ?? refuse(404)
}

/**
 * Returns the record if the person may see it. Otherwise ends the request with 403, or with 404 if there is no record.
 */
export function allowed<T>(record: T | null | undefined, isAllowed: (record: T) => boolean): T {
  return isAllowed(found(record)) ? record! : refuse(403)
}

/** One page of a list; `page` counts from 1. */
export function pageOf<T>(list: T[], page: unknown, limit: unknown, defaultLimit = 10): T[] {
  const size = positive(limit) ?? defaultLimit
  const start = ((positive(page) ?? 1) - 1) * size
  return list.slice(start, start + size)
}

export const paging = (total: number, limit: number) => ({ nb_pages: Math.max(1, Math.ceil(total / limit)), total })

function positive(value: unknown) {
  const number = Math.floor(Number(value))
  return number > 0 ? number : undefined
}
