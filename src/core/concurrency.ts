/** Runs it for each entry, beginning in their order, with no more than `count` at a time. */
export async function runConcurrently<Entry>(entries: Entry[], count: number, run: (entry: Entry) => Promise<unknown>) {
  const waiting = entries.values()
  const runOn = async () => {
    for (const entry of waiting) await run(entry)
  }
  await Promise.all(Array.from({ length: count }, runOn))
}

/** Returns what runs an action when its turn comes: no more than `count` of them run at a time. */
export function limitConcurrency(count: number) {
  const waiting: (() => void)[] = []
  let free = count
  return async function run<Value>(action: () => Promise<Value>) {
    if (free) free--
    else await new Promise<void>((resolve) => waiting.push(resolve))
    try {
      return await action()
    } finally {
      const next = waiting.shift()
      if (next) next()
      else free++
    }
  }
}
