/** Runs after the current processing has finished. Returns its own undo. */
export function later(run: () => void, delay = 0) {
  const timer = setTimeout(run, delay)
  return () => clearTimeout(timer)
}

export const wait = (delay: number) => new Promise<void>((resolve) => setTimeout(resolve, delay))

/** Settles when the browser has nothing better to do. Answers for how many milliseconds, as far as it knows. */
export const whenIdle = () =>
  new Promise<number>((resolve) =>
    'requestIdleCallback' in window
      ? requestIdleCallback((idle) => resolve(idle.timeRemaining()))
      : setTimeout(resolve, 20, 10),
  )
