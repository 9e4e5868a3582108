import { rmSync } from 'node:fs'
import { join } from 'node:path'
import { createServer } from './app'

const dataDir = join(import.meta.dirname, '..', '.data')
rmSync(dataDir, { recursive: true, force: true })
const server = await createServer({ dataDir })
await server.close()
console.log('The demo data is fresh again.')
