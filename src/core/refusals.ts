import { getFreeTime, isBusy } from './sending/busy'
import type { ErrorBody } from './http'
import { toMoment } from './moments'
import { person } from './user/person'
import { hasText, t } from './translations/translate'

/** Answers that stay the same however often one asks: it is there already, or the record is gone. */
const reasons: Record<number, string> = {
  403: 'REFUSED_FORBIDDEN',
  404: 'REFUSED_GONE',
  409: 'REFUSED_EXISTS',
  410: 'REFUSED_GONE',
}

function getUsualReason({ status, kind }: ErrorBody) {
  if (status === 403 && !person.isLoggedIn()) return 'REFUSED_TO_VISITOR' // nothing can be taken from them
  // Only what is added can be there already.
  return status === 409 && kind ? 'REFUSED_CONFLICT' : reasons[status]
}

/** Whether trying again can't help: the record isn't any more what the page shows. */
export const isFinal = (failure: ErrorBody | null | undefined) => (failure?.status ?? 0) in reasons
export const isGone = (failure: ErrorBody | null | undefined) => [404, 410].includes(failure?.status ?? 0)

const ownWords = new Set<string>()

/**
 * For what a record, loaded again, shows before anything is sent: a colleague was quicker. `error` is the key of a text, or
 * the text itself. It may concern one field.
 */
export function refuseAs(error: string, field?: string): ErrorBody {
  ownWords.add(error)
  return { status: 409, data: field ? { errors: { [field]: [error] } } : { error } }
}

/** A few plain words for people: no page, no code, no list of calls. */
const isSentence = (text: string) => /^\p{L}[^<>{}\\\n]{9,200}$/u.test(text) && /\s\S+\s/.test(text)

const isReadable = (words: unknown): words is string =>
  typeof words === 'string' && (hasText(words) || ownWords.has(words) || isSentence(words))

/** What the server says of single fields, by their names, such as { title: ['Ce titre est déjà pris.'] }. */
export function getFieldReasons(failure: ErrorBody) {
  const { errors } = (failure?.data ?? {}) as { errors?: object | null }
  const reasons = Object.entries(errors ?? {}).map(([name, words]) => [name, [words].flat().find(isReadable)])
  return Object.fromEntries(reasons.filter(([, words]) => words)) as Record<string, string>
}

/** When a busy server has time again, if that takes long, and these words if it doesn't. */
export function getBusyText(soon = 'REFUSED_BUSY') {
  const freeAt = getFreeTime()
  return freeAt - Date.now() > 60_000 ? t('REFUSED_BUSY_UNTIL', { time: toMoment(freeAt).format('HH:mm') }) : soon
}

/** What programs say of these in words of their own, such as "Too Many Requests". */
function getUsualWords(failure: ErrorBody) {
  if (isBusy(failure)) return getBusyText()
  if (failure.mayBeDone) return failure.mayBeDone
  return failure.status === 413 ? 'REFUSED_TOO_LONG' : undefined
}

/**
 * The server's own words for a failure: a key of the catalogue, or a sentence. For forms that know better than `getReason`
 * what it means when there are none.
 */
export function getSentWords(failure: ErrorBody) {
  const { data, status } = failure
  const sent = (data && typeof data === 'object' ? data : { message: data }) as Record<string, unknown>
  const words = [...Object.values(getFieldReasons(failure)), sent.error, sent.translate, sent.message].filter(
    isReadable,
  )
  return words.find(hasText) ?? getUsualWords(failure) ?? (status < 500 ? words[0] : undefined)
}

/** What one has added is there already: a like from another window, or a folder of the same name. */
export const isThere = (failure: ErrorBody) => failure.status === 409 && !getSentWords(failure)

/**
 * Why the server has refused something: the key of a text, or a sentence, which `t` returns as it is. Nothing when it has
 * broken down, or never got the request: then the same may succeed later.
 */
export const getReason = (failure: ErrorBody) =>
  isBusy(failure) || (failure.status >= 400 && failure.status < 500) || failure.mayBeDone
    ? (getSentWords(failure) ?? getUsualReason(failure))
    : undefined

/** What to tell after a failure for which nobody has words of their own: the key of a text, or a sentence. */
export function getFailureWords(failure: ErrorBody) {
  const general = failure.status ? 'ERROR_UNEXPECTED_CAUGHT' : 'ERROR_NETWORK_CONNECTION'
  return getSentWords(failure) ?? getUsualReason(failure) ?? general
}

export const getFailureText = (failure: ErrorBody) => t(getFailureWords(failure))
