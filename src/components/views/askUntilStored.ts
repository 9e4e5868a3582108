import { ask } from '@/core/alert/questions'
import { User } from '@/core/user/user'

/** Asks for a text and stores it. After a refusal it asks again, with the text as it was typed. */
export async function askUntilStored(
  typed: string,
  question: (typed: string) => Promise<string>,
  store: (text: string) => Promise<boolean>,
) {
  let text: string | undefined = typed
  while ((text = await ask(question(text))) !== undefined) {
    if ((await store(text)) || !User.user) return
  }
}
