import { later } from '@/core/later'

/** How long somebody stops typing, in ms, before what they have typed since the last question is asked for. */
const pause = 250

/**
 * Asks for what somebody types: with the first key, then whenever they pause. `getText` gives null while there is nothing to
 * ask.
 */
export function askWhileTyping<Answer>(getText: () => string | null, ask: (text: string) => Promise<Answer>) {
  let stop: (() => void) | null = null
  let hasMore = false
  let answer: Promise<Answer> | null = null
  const asking = {
    /** What is asked for, until the answer is there. */
    text: null as string | null,
    /** Whether the answer to what is typed is still to come. */
    isAwaited: () => getText() !== null && (hasMore || asking.text !== null),
    /** Call it with each key. */
    start() {
      if (stop) hasMore = true
      else void asking.askNow()
      stop?.()
      stop = later(() => {
        stop = null
        if (hasMore) void asking.askNow()
      }, pause)
    },
    /** For Enter. Brings the answer to what is typed, also where that has been asked for before. */
    async askNow() {
      hasMore = false
      const text = getText()
      if (text === null) return null
      if (text !== asking.text) {
        asking.text = text
        answer = ask(text)
      }
      const own = await answer!
      if (asking.text === text) asking.text = null
      return own
    },
  }
  return asking
}
