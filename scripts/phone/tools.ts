import { execFileSync } from 'node:child_process'
import { createRequire } from 'node:module'
import { join } from 'node:path'

const { dirname } = import.meta
execFileSync(process.execPath, [join(dirname, '../install.mjs'), join(dirname, 'tools')], { stdio: 'inherit' })

/** Loads what only the phone application needs, and the client's own dependencies don't hold. */
export const loadTool = createRequire(join(dirname, 'tools/package.json'))

/**
 * Runs Capacitor's command line. Its own start refuses Node.js 20, with which everything works that is used here. In a
 * terminal it would report to its maker what it does.
 */
export function runCapacitor(...words: string[]) {
  const start = `require(${JSON.stringify(loadTool.resolve('@capacitor/cli'))}).run()`
  const env = { ...process.env, CI: '1' }
  try {
    execFileSync(process.execPath, ['--eval', start, 'cap', ...words], { encoding: 'utf8', stdio: 'pipe', env })
  } catch (failure) {
    console.error((failure as { stdout: string }).stdout)
    throw failure
  }
}
