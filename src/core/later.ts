/** Runs after the current processing has finished. Returns its own undo. */
export function later(run: () => void, delay = 0) {
  const timer = setTimeout(run, delay)
  return () => clearTimeout(timer)
}

/** Runs each of them. One that fails is reported, and stops neither the others nor what they were called for. */
export function runAll(listeners: (() => unknown)[]) {
  for (const listener of listeners)
    try {
      listener()
    } catch (error) {
      later(() => {
        throw error
      })
    }
}

export const wait = (delay: number) => new Promise<void>((resolve) => setTimeout(resolve, delay))

/**
 * Settles once the latest changes are on the screen. A hidden window draws nothing, so it waits half a second at most.
 */
export const whenPainted = () =>
  Promise.race([wait(500), new Promise<void>((resolve) => requestAnimationFrame(() => setTimeout(resolve)))])

/**
 * Settles when the browser is idle, or after `timeout` milliseconds: a busy one may never be. Returns how many milliseconds
 * it is likely to stay idle.
 */
export const whenIdle = (timeout = 5000) =>
  new Promise<number>((resolve) =>
    'requestIdleCallback' in window
      ? requestIdleCallback((idle) => resolve(idle.timeRemaining()), { timeout })
      : setTimeout(resolve, 20, 10),
  )
