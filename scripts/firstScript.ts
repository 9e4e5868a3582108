import { createHash } from 'node:crypto'
import { fileURLToPath } from 'node:url'
import { build, type Alias, type Plugin, type Rolldown } from 'vite'
import { getMissingFiles } from './chunks.ts'

async function bundle(name: string, alias: Alias[]) {
  const input = fileURLToPath(new URL(`../src/ahead/${name}.ts`, import.meta.url))
  const rolldownOptions = { input, output: { format: 'iife' as const } }
  const options = { write: false, modulePreload: false, rolldownOptions } as const
  const result = await build({
    configFile: false,
    publicDir: false,
    logLevel: 'error',
    resolve: { alias },
    build: options,
  })
  const { output } = (Array.isArray(result) ? result[0] : result) as Rolldown.RolldownOutput
  return output[0].code.trim().replaceAll('</', '<\\/')
}

/**
 * Writes `src/ahead/start.ts` into the page, with the files of the news feed that it may load, and the scripts that draw the
 * public pages. Those stand apart: few visits need them.
 */
export function firstScript(): Plugin {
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
        const source = await bundle(page, alias)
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
        const script = `<script data-files="${names.join(' ')}"${pages}>${await bundle('start', alias)}</script>`
        return html.replace('<title>', () => `${script}\n    <title>`)
      },
    },
  }
}
