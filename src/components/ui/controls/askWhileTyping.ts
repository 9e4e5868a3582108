import { later } from '@/core/later'

/** How long somebody stops typing, in ms, before what they have typed since the last question is asked for. */
const pause = 250

/**
 * Asks for what somebody types: with the first key, then whenever they pause. `getText` gives null while there is nothing to
 * ask.
 */
export function askWhileTyping(getText: () => string | null, ask: (text: string) => Promise<unknown>) {
  let stop: (() => void) | null = null
  let hasMore = false
  const asking = {
    /** What is asked for, until the answer is there. */
    text: null as string | null,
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
    /** For Enter. */
    async askNow() {
      hasMore = false
      const text = getText()
      if (text === null || text === asking.text) return
      asking.text = text
      await ask(text)
      if (asking.text === text) asking.text = null
    },
  }
  return asking
}
