/** Runs after the current processing has finished. Returns its own undo. */
export function later(run: () => void, delay = 0) {
  const timer = setTimeout(run, delay)
  return () => clearTimeout(timer)
}

export const wait = (delay: number) => new Promise<void>((resolve) => setTimeout(resolve, delay))

/** Settles once what has just changed is on the screen. A hidden window draws nothing. */
export const whenPainted = () =>
  Promise.race([wait(500), new Promise<void>((resolve) => requestAnimationFrame(() => setTimeout(resolve)))])

/**
 * Settles when the browser has nothing better to do, or after so many milliseconds. Returns how long it has time, as far
 * as it knows.
 */
export const whenIdle = (timeout?: number) =>
  new Promise<number>((resolve) =>
    'requestIdleCallback' in window
      ? requestIdleCallback((idle) => resolve(idle.timeRemaining()), { timeout })
      : setTimeout(resolve, 20, 10),
  )
