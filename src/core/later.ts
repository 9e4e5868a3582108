/** Runs after the current processing has finished. Returns its own undo. */
export function later(run: () => void, delay = 0) {
  const timer = setTimeout(run, delay)
  return () => clearTimeout(timer)
}

export const wait = (delay: number) => new Promise<void>((resolve) => setTimeout(resolve, delay))

/** Settles when the browser has nothing better to do; answers how long that will last. */
export const whenIdle = () =>
  new Promise<Pick<IdleDeadline, 'timeRemaining'>>((resolve) =>
    'requestIdleCallback' in window
      ? requestIdleCallback(resolve)
      : setTimeout(resolve, 20, { timeRemaining: () => 0 }),
  )
