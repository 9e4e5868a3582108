import { Http, quietly, type ErrorBody } from '@/core/http'
import { runAll } from '@/core/later'
import { isFinal } from '@/core/refusals'
import { getFreeTime, isBusy } from '@/core/sending/busy'
import { Connection } from '@/core/sending/connection'
import { isServing, notHeardYet } from '@/core/sending/delivery'
import { closed, isUnheard, mostRefusals } from '@/core/sending/outcomes'
import { Sockets } from '@/core/sockets'
import { watchPerson } from '@/core/user/person'
import { tellLost } from './findLost'

/**
 * Asks what a press rests on until the platform has answered, for as long as the person is here. A refusal is an answer.
 */
export async function askUntilAnswered<Answer>(ask: () => Promise<Answer>): Promise<Answer> {
  const isSame = watchPerson()
  let refusals = 0
  for (let tries = 0; ; tries++) {
    await Connection.untilThere()
    if (!isSame()) throw closed
    try {
      return await quietly(ask(), isUnheard)
    } catch (reason) {
      const failure = reason as ErrorBody
      const isLater = isBusy(failure) && getFreeTime() > Date.now() + 60_000 // its writer reads when it has time again
      if (!isUnheard(failure) || isLater || !isSame()) throw failure
      if (await Connection.check()) continue
      // Something on the way refuses this alone.
      if ((!failure.status || (await isServing())) && ++refusals === mostRefusals) throw tellLost(failure)
      if (!tries) runAll([() => Http.onFailure(notHeardYet())])
      await Connection.untilBack(tries)
    }
  }
}

/**
 * Nothing goes ahead of a press while the live connection is up: the page knows what it rests on, and the write is the first
 * request. This asks only if that connection has been away since the page has known it (`since`, in ms). What no event tells,
 * and would do harm, was never known: there, `since` is 0. Returns nothing where nothing was missed, or the person may not know
 * it: then the write itself is refused, or does no harm.
 */
export async function askIfMissed<Answer>(since: number | undefined, ask: () => Promise<Answer>) {
  if (!Sockets.hasMissed(since)) return undefined
  return quietly(askUntilAnswered(ask), isFinal).catch((failure: ErrorBody) => {
    if (!isFinal(failure)) throw failure
    return undefined
  })
}
