import { Connection } from '@/core/connection'
import { quietly, type ErrorBody } from '@/core/http'
import { closed } from '@/core/outcomes'
import { watchPerson } from '@/core/user/person'

/**
 * Looks for something that was sent and whose answer was lost, on servers that don't keep their answers: as soon as there is
 * a line. Nothing there proves nothing: it may be stored in a moment.
 */
export async function findLost<Found>(failure: ErrorBody, find: () => Promise<Found>) {
  const isSame = watchPerson()
  if (!failure.status) await Connection.untilSearchable()
  if (!isSame()) throw closed
  return quietly(find()).catch(() => null)
}
