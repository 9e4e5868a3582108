import { drawPages, writeReduced, writeTurned } from './pictures'

// Runs beside the server; see `drawing.ts`.
const work = { drawPages, writeReduced, writeTurned }
export type Work = typeof work

process.on('message', async ({ name, args }: { name: keyof Work; args: never[] }) => {
  try {
    const run = work[name] as (...args: unknown[]) => Promise<unknown>
    process.send!({ result: await run(...args) })
  } catch (failure) {
    process.send!({ error: String(failure) })
  }
})
process.on('disconnect', () => process.exit())
