/** Runs after the current processing has finished. Returns its own undo. */
export function later(run: () => void, delay = 0) {
  const timer = setTimeout(run, delay)
  return () => clearTimeout(timer)
}

export const wait = (delay: number) => new Promise<void>((resolve) => setTimeout(resolve, delay))
