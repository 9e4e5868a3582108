import { createHash } from 'node:crypto'
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { fileURLToPath } from 'node:url'
import { build, type Alias, type Plugin, type Rolldown } from 'vite'
import type { BuildConfig } from '../src/core/config/records'
import { getMissingFiles } from './chunks.ts'

const recordName = '@build-config'
const folder = fileURLToPath(new URL('../src/ahead/', import.meta.url))

/** The page holds only what these scripts read of the customer's record. */
function shortenRecord(record: BuildConfig): Plugin {
  const code = readdirSync(folder).map((file) => readFileSync(join(folder, file), 'utf8'))
  const names = new Set(Array.from(code.join().matchAll(/\bbuild\.(\w+)/g), ([, name]) => name))
  const own = Object.fromEntries(Object.entries(record).filter(([name]) => names.has(name)))
  return {
    name: 'short-record',
    enforce: 'pre',
    resolveId: (id, importer) => (id === recordName && importer?.startsWith(folder) ? '\0record' : null),
    load: (id) => (id === '\0record' ? `export default ${JSON.stringify(own)}` : null),
  }
}

async function bundle(name: string, record: BuildConfig, alias: Alias[]) {
  const input = join(folder, `${name}.ts`)
  const rolldownOptions = { input, output: { format: 'iife' as const } }
  const options = { write: false, modulePreload: false, rolldownOptions } as const
  const result = await build({
    configFile: false,
    publicDir: false,
    logLevel: 'error',
    resolve: { alias: alias.filter(({ find }) => find !== recordName) },
    plugins: [shortenRecord(record)],
    build: options,
  })
  const { output } = (Array.isArray(result) ? result[0] : result) as Rolldown.RolldownOutput
  return output[0].code.trim().replaceAll('</', '<\\/')
}

/**
 * Writes `src/ahead/start.ts` into the page, with the files of the news feed that it may load, and the scripts that draw the
 * public pages. Those stand apart: few visits need them.
 */
export function firstScript(record: BuildConfig): Plugin {
  let alias: Alias[]
  let isBuild = false
  let pages = ''
  return {
    name: 'first-script',
    configResolved(config) {
      alias = config.resolve.alias
      isBuild = config.command === 'build'
    },
    async buildStart() {
      if (!isBuild) return
      pages = ''
      for (const page of ['article', 'landing', 'posts']) {
        const source = await bundle(page, record, alias)
        const fileName = `assets/${page}-${createHash('sha256').update(source).digest('hex').slice(0, 8)}.js`
        this.emitFile({ type: 'asset', fileName, source })
        pages += ` data-${page}="/${fileName}"`
      }
    },
    transformIndexHtml: {
      order: 'post',
      async handler(html, { bundle: files = {} }) {
        const names = getMissingFiles(html, files, 'feed')
        // Placed before the style sheets, as the browser would delay it until they are loaded.
        const script = `<script data-files="${names.join(' ')}"${pages}>${await bundle('start', record, alias)}</script>`
        return html.replace('<title>', () => `${script}\n    <title>`)
      },
    },
  }
}
