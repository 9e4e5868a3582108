import { isBusy } from './busy'

/**
 * For whoever still waits when somebody else has signed in: like a dialog that was closed. With `isDone`, the server has
 * done it all the same.
 */
export const closed = { status: 0, data: null, message: 'closed', isDone: false }

/** Was joined with a record that others may have changed since (`sendFresh` in `./writes`). It has never arrived. */
export interface Outdated {
  isOutdated: true
  /** The line was there. */
  wasRefused: boolean
  /** A question that stood meanwhile, and its answer (`askOnce` in `./readAnew`). */
  answered?: [string, unknown]
}

export const isOutdated = (failure: unknown): failure is Outdated => Boolean((Object(failure) as Outdated).isOutdated)

/** A line that holds, and yet never brings an answer: something on the way refuses this request alone. */
export const mostRefusals = 3

/** The platform itself hasn't answered: the line is cut, it is busy, or a proxy before it has had nobody to ask. */
export const isUnheard = (failure: { status: number }) =>
  !failure.status || [429, 502, 503, 504].includes(failure.status)

/**
 * A gateway before the platform wants people to sign in there again, and has let nothing through. Only a new page leads
 * there.
 */
export const atGateway = 511

/** The server may have done it all the same. */
export const isUnclear = (failure: { status: number }) =>
  !failure.status || (failure.status >= 500 && failure.status !== atGateway && !isBusy(failure))

const subjects = new WeakMap<object, unknown[]>()
/** What a failure is about: its general message goes as soon as there is something newer to tell about the same. */
export const setSubject = (failure: object, about: unknown[]) => void subjects.set(failure, about)
export const getSubject = (failure: object) => subjects.get(failure)
/** Goes by itself once the line is back. */
export const aboutLine = ['connection']
