import { Http, quietly } from '@/core/http'
import { runAll } from '@/core/later'
import { isOutdated, mostRefusals } from './outcomes'

/**
 * For what reads a record, joins somebody's changes with it and sends that by `sendFresh` (`./writes`): does all of it
 * again when the record has grown old on the way.
 */
export async function readAnew<Answer>(send: () => Promise<Answer>): Promise<Answer> {
  for (let refusals = 0; ;) {
    try {
      return await quietly(send(), isOutdated)
    } catch (failure) {
      if (!isOutdated(failure)) throw failure
      if (!failure.wasRefused || ++refusals < mostRefusals) continue
      const end = { status: 0, data: null } // nobody around this does it all again
      runAll([() => Http.onFailure(end)])
      throw end
    }
  }
}
