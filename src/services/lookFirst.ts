import { watchPage } from '@/core/router/currentPage'
import { act } from './actions'

/**
 * Finds out what a question has to say, before it is asked. Null if nobody could, which the person has read, or if they have
 * gone on to another page meanwhile.
 */
export async function lookFirst<Found>(record: object, find: () => Promise<Found>): Promise<Found | null> {
  const isHere = watchPage()
  let found: Found | null = null
  await act(record, 'opening', { send: find, settle: (answer) => (found = answer), isAside: true })
  return isHere() ? found : null
}
