import { drawPages, writeReduced, writeTurned } from './pictures'

// Runs beside the server; see `drawing.ts`.
const work = { drawPages, writeReduced, writeTurned }
export type Work = typeof work

// The server may have ended meanwhile: nobody waits for the answer then.
const answer = (message: { result: unknown } | { error: string }) => process.send!(message, () => {})

process.on('message', async ({ name, args }: { name: keyof Work; args: never[] }) => {
  try {
    const run = work[name] as (...args: unknown[]) => Promise<unknown>
    answer({ result: await run(...args) })
  } catch (failure) {
    answer({ error: String(failure) })
  }
})
process.on('disconnect', () => process.exit())
