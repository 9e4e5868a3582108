import { ask, giveBack } from '@/core/alert/questions'
import type { ErrorBody } from '@/core/http'
import { reloadState } from '@/core/router/router'
import { User } from '@/core/user/user'
import { Posts } from '@/services/posts/posts'

/**
 * Asks for a text and stores it. After a failure it asks again, with the text as it was typed, unless that can't help:
 * `store` hands such a refusal to `refused`.
 */
export async function askUntilStored(
  typed: string,
  question: (typed: string) => Promise<string>,
  store: (text: string, refused: (refusal: ErrorBody) => void) => Promise<boolean>,
) {
  let text: string | undefined = typed
  const refusals: ErrorBody[] = []
  while ((text = await ask(question(text))) !== undefined) {
    if ((await store(text, (refusal) => refusals.push(refusal))) || !User.user) return
    if (!refusals.length) continue
    await giveBack(refusals[0], text)
    Posts.resetCache()
    return reloadState()
  }
}
