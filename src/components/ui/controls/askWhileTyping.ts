import { wait } from '@/core/later'

/** An answer that takes longer doesn't hold up the next question. */
const longestWait = 400

/**
 * Asks for what somebody types: with the first key, then for all that has come since, once the answer is there or takes too
 * long. `getText` gives null while there is nothing to ask.
 */
export function askWhileTyping(getText: () => string | null, ask: (text: string) => Promise<unknown>) {
  const asking = {
    /** The latest question, until there is nothing more to ask. */
    text: null as string | null,
    async start() {
      if (asking.text !== null) return
      for (let text = getText(); text !== null && text !== asking.text; text = getText()) {
        asking.text = text
        await Promise.race([ask(text), wait(longestWait)])
      }
      asking.text = null
    },
  }
  return asking
}
