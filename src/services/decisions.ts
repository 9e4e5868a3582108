import { toMark } from '@/core/marks'
import { refuseAs } from '@/core/refusals'
import { renewRecord } from './registry'

/** The key of the refusal, here and on the server. */
export const changed = 'UI_CHANGED_MEANWHILE'

/** What somebody decides about, as it stands on their screen. */
export interface Seen {
  /** For the request's options: the server refuses a decision about a record that is in another state by now. */
  seen: string
  /** Asks how the record is by now, and rejects like the server if it has changed: not every server compares. */
  check: () => Promise<void>
}

/**
 * Call it as soon as somebody presses "Delete", "Accept" and the like, before any question, and give the result to `act`.
 * `toState` tells what the decision rests on; the server uses the same function. Where no registry knows the record,
 * `load` reads it.
 */
export function see<Kind extends object>(
  record: Kind,
  toState: (record: Kind) => unknown,
  load?: () => Promise<Kind | null | undefined>,
): Seen {
  const seen = toMark(toState(record))
  return {
    seen,
    async check() {
      const now = load ? await load() : (await renewRecord(record), record)
      if (now && toMark(toState(now)) !== seen) throw refuseAs(changed)
    },
  }
}
