import { askUntilSent } from '@/components/ui/alert/askUntilSent'
import type { ErrorBody } from '@/core/http'
import { whileHere } from '@/core/router/currentPage'
import { reloadState } from '@/core/router/router'
import type { Action } from '@/services/actions'
import { Posts } from '@/services/posts/posts'

type Outcome = Pick<Action, 'failed' | 'refused'>

/** For `act`: after a refusal that stays, the page shows what has become of the record. */
export function tellOutcome(failed: (failure: ErrorBody, key?: string) => string, key: string): Outcome {
  const reload = whileHere(reloadState)
  return {
    failed: (failure) => failed(failure, key),
    refused() {
      Posts.resetCache()
      reload()
    },
  }
}

/**
 * Asks for a text until it is stored, or can't be stored any more. `store` hands the outcome on to `act`. The key names
 * the words for a failure.
 */
export const askUntilStored = (
  typed: string,
  key: string,
  question: (typed: string, error: string | null) => Promise<string>,
  store: (text: string, outcome: Outcome) => Promise<boolean>,
) =>
  askUntilSent<string>(
    (last = typed, error) => question(last, error),
    (text, { failed }) => store(text, tellOutcome(failed, key)),
  )
