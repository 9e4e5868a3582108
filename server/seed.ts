/*
 * Empties the data directory, then starts a server on it and closes it at once, which leaves fresh
 * demo data; refuses while the directory is in use.
 */
import { rmSync } from 'node:fs'
import { join } from 'node:path'
import { createServer } from './app'
import { isInUse } from './store'

const dataDir = join(import.meta.dirname, '..', '.data')
if (isInUse(dataDir)) {
  console.error(
    'Nothing has changed: a server is running with these data, and would go on with the old ones. Stop it first.',
  )
  process.exit(1)
}
rmSync(dataDir, { recursive: true, force: true })
const server = await createServer({ dataDir })
await server.close()
console.log('The demo data is fresh again.')
