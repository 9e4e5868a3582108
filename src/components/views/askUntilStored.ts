import { askUntilSent } from '@/components/ui/alert/askUntilSent'
import { giveBack } from '@/core/alert/questions'
import type { ErrorBody } from '@/core/http'
import { whileHere } from '@/core/router/place'
import { reloadState } from '@/core/router/router'
import { Posts } from '@/services/posts/posts'

/** Asks for a text until it is stored. `store` hands over a refusal that stays: the text is then given back. */
export const askUntilStored = (
  typed: string,
  question: (typed: string) => Promise<string>,
  store: (text: string, refused: (refusal: ErrorBody) => void) => Promise<boolean>,
) =>
  askUntilSent<string>(
    (last = typed) => question(last),
    (text, giveUp) => {
      const reload = whileHere(reloadState)
      return store(text, async (refusal) => {
        giveUp()
        await giveBack(refusal, text)
        Posts.resetCache()
        reload()
      })
    },
  )
