import { Connection } from '@/core/sending/connection'
import { Http, quietly, type ErrorBody } from '@/core/http'
import { runAll } from '@/core/later'
import { closed } from '@/core/sending/outcomes'
import { watchPerson } from '@/core/user/person'

/** A line that has just come back may go again before anybody has looked. */
const mostLooks = 5

/**
 * Looks for something that was sent and whose answer was lost, on servers that don't keep their answers: as soon as there is
 * a line. Nothing there proves nothing: it may be stored in a moment. Once the session is over, it stays with its writer.
 */
export async function findLost<Found>({ status }: ErrorBody, find: () => Promise<Found>) {
  const isSame = watchPerson()
  for (let looks = 0; looks < mostLooks; looks++) {
    if (!status) await Connection.untilSearchable()
    if (!isSame()) throw closed
    try {
      return await quietly(find())
    } catch (refusal) {
      status = (refusal as ErrorBody).status
      if (status === 401) throw closed
      if (status) break
    }
  }
  return null
}

/**
 * Nobody reads of a failure while it is looked for, so the request was sent `quietly`. Once that has found nothing, the
 * caller throws what this returns: a failure that is told like any other.
 */
export function tellLost(failure: ErrorBody) {
  const end = { ...failure }
  runAll([() => Http.onFailure(end)])
  return end
}
