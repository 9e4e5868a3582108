/*
 * Builds the client if dist/ holds none, one for another customer or one older than its sources,
 * then starts the server with it. The label file answers both questions: its text names the
 * customer, its time is when the build began.
 */
import { existsSync, readFileSync, readdirSync, statSync, utimesSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import { build } from 'vite'
import { root, run } from './run'

const dist = join(root, 'dist')
const sources = ['src', 'config', 'public', 'index.html', 'vite.config.ts', 'package-lock.json']
/** Holds the name of the customer whose client is in dist/. */
const label = join(dist, '.customer')
const customer = process.env.QUORVEL_BUILD ?? 'demo'

/**
 * A missing path counts as 0 and so asks for no build. A folder's own time counts too, as a
 * deleted file shows only there.
 */
function newest(path: string): number {
  const entry = statSync(path, { throwIfNoEntry: false })
  if (!entry) return 0
  if (!entry.isDirectory()) return entry.mtimeMs
  return Math.max(entry.mtimeMs, ...readdirSync(path).map((name) => newest(join(path, name))))
}

const isBuilt = existsSync(label) && readFileSync(label, 'utf8') === customer
if (!isBuilt || sources.some((source) => newest(join(root, source)) > statSync(label).mtimeMs)) {
  console.log('Building the client …')
  const begun = new Date()
  await build({ root, logLevel: 'warn' })
  writeFileSync(label, customer)
  utimesSync(label, begun, begun) // what changed during the build is newer
}

await run({ distDir: dist })
