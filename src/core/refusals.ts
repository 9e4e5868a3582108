import type { ErrorBody } from './http'
import { hasText, t } from './translations/translate'

/** Answers that stay the same however often one asks: somebody else was quicker, or the record is gone. */
const reasons: Record<number, string> = {
  403: 'REFUSED_FORBIDDEN',
  404: 'REFUSED_GONE',
  409: 'REFUSED_DECIDED',
  410: 'REFUSED_GONE',
}

/** Whether trying again can't help: the record isn't any more what the page shows. */
export const isFinal = (failure: ErrorBody | null | undefined) => (failure?.status ?? 0) in reasons
export const isGone = (failure: ErrorBody | null | undefined) => [404, 410].includes(failure?.status ?? 0)

/** For what a record, loaded again, shows before anything is sent: a colleague was quicker. */
export const refuseAs = (error: string): ErrorBody => ({ status: 409, data: { error } })

/** The server's own words for a failure, as a key of the catalogue. */
function getSentKey({ data }: ErrorBody) {
  const { error, message } = (data && typeof data === 'object' ? data : {}) as Record<string, unknown>
  return [error, message].find((key): key is string => typeof key === 'string' && hasText(key))
}

/** The key of the text that says why the server has refused something. Nothing when the same request can succeed later. */
export const getReason = (failure: ErrorBody) =>
  failure.status >= 400 && failure.status < 500 && failure.status !== 429
    ? (getSentKey(failure) ?? reasons[failure.status])
    : undefined

/** What to tell after a failure for which nobody has words of their own. */
export function getFailureText(failure: ErrorBody) {
  const general = failure.status ? 'ERROR_UNEXPECTED_CAUGHT' : 'ERROR_NETWORK_CONNECTION'
  return t(getSentKey(failure) ?? reasons[failure.status] ?? general)
}
