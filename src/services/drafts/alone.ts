import { wait } from '@/core/later'

/** Other windows hear a moment later of what has been stored or removed. */
const delay = 200

/**
 * One window at a time does what has this name. The next one, also after the first was closed, finds what that has left
 * behind.
 */
export const alone = <Value>(name: string, run: () => Promise<Value>) =>
  new Promise<Value>((resolve) => {
    const begin = () => {
      const answer = run()
      resolve(answer)
      return answer.then(
        () => wait(delay),
        () => {},
      )
    }
    // Browsers offer locks on secure pages only.
    if (navigator.locks) navigator.locks.request(name, begin).catch(begin)
    else void begin()
  })
