import { toChecksum } from '@/core/checksum'
import { quietly } from '@/core/http'
import { loadPart } from '@/core/parts'
import { isGone, refuseAs } from '@/core/refusals'

const loadAsking = () => import('./askIfMissed')

/** For what is read before a press leaves: without an answer, it is asked again, as the press itself would be sent again. */
export const readFirst = async <Answer>(read: () => Promise<Answer>) =>
  (await loadPart(loadAsking)).askUntilAnswered(read)

/** The key of the refusal, here and on the server. */
export const changed = 'UI_CHANGED_MEANWHILE'

/** What somebody decides about, as it stands on their screen. */
export interface Seen {
  /** For the request's options: the server refuses a decision about a record that is in another state by now. */
  seen: string
  /**
   * Asks how the record is by now, and rejects like the server if it has changed: not every server compares. Returns
   * whether the decision is there already.
   */
  check: () => Promise<boolean>
}

interface Reading<Kind> {
  /** The record as it is by now. Rejects where nobody can tell that: what the page still shows may be hours old. */
  load: () => Promise<Kind | null | undefined>
  /** Whether the record is as this person wants it: an earlier try has arrived, and its answer was lost. */
  isDone?: (now: Kind) => boolean
}

/** Whoever deletes what is gone has what they want; all others learn it from the server's refusal. */
const ifThere = <Kind>(answer: Promise<Kind>) =>
  quietly(answer, isGone).catch((failure) => {
    if (!isGone(failure)) throw failure
  })

/**
 * Call it as soon as somebody presses "Delete", "Accept" and the like, before any question, and give the result to `act`:
 * `act(record, name, { seen, send: (seen) => … })`. `toState` tells what the decision rests on: what people read, not a
 * figure that ticks. The server uses the same function (`checkSeen`). For a post there is `seePost`, for a record of a
 * whole list `seeIn` (`./listedRecords`); the `remove` of a list screen does it by itself.
 */
export function see<Kind extends object>(
  record: Kind,
  toState: (record: Kind) => unknown,
  { load, isDone }: Reading<Kind>,
): Seen {
  const seen = toChecksum(toState(record))
  return {
    seen,
    async check() {
      const now = await ifThere(readFirst(load))
      if (!now || toChecksum(toState(now)) === seen) return false
      if (isDone?.(now)) return true
      throw refuseAs(changed)
    },
  }
}
