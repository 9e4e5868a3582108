import { askUntilSent } from '@/components/ui/alert/askUntilSent'
import { whileHere } from '@/core/router/place'
import { reloadState } from '@/core/router/router'
import type { Action } from '@/services/actions'
import { Posts } from '@/services/posts/posts'

/**
 * Asks for a text until it is stored, or can't be stored any more. `store` hands the outcome on to `act`. The key names
 * the words for a failure.
 */
export const askUntilStored = (
  typed: string,
  key: string,
  question: (typed: string, error: string | null) => Promise<string>,
  store: (text: string, outcome: Pick<Action, 'failed' | 'refused'>) => Promise<boolean>,
) =>
  askUntilSent<string>(
    (last = typed, error) => question(last, error),
    (text, { failed }) => {
      const reload = whileHere(reloadState)
      return store(text, {
        failed: (failure) => failed(failure, key),
        refused() {
          Posts.resetCache()
          reload()
        },
      })
    },
  )
