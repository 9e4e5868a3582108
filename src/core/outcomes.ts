import { isBusy } from './busy'

/** For whoever still waits when somebody else has signed in: like a dialog that was closed. */
export const closed = { status: 0, data: null, message: 'closed' }

/** The server may have done it all the same. */
export const isUnclear = (failure: { status: number }) => !failure.status || (failure.status >= 500 && !isBusy(failure))
