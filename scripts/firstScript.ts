import { fileURLToPath } from 'node:url'
import { build, type Alias, type Plugin, type Rolldown } from 'vite'
import { getMissingFiles } from './chunks.ts'

const source = fileURLToPath(new URL('../src/ahead.ts', import.meta.url))

async function bundle(alias: Alias[]) {
  const rolldownOptions = { input: source, output: { format: 'iife' as const } }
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

/** Writes `src/ahead.ts` into the page, with the files of the news feed that it may load. */
export function firstScript(): Plugin {
  let alias: Alias[]
  return {
    name: 'first-script',
    configResolved(config) {
      alias = config.resolve.alias
    },
    transformIndexHtml: {
      order: 'post',
      async handler(html, { bundle: files = {} }) {
        const names = getMissingFiles(html, files, 'feed')
        // Before the style sheets: it would wait for them.
        const script = `<script data-files="${names.join(' ')}">${await bundle(alias)}</script>`
        return html.replace('<title>', () => `${script}\n    <title>`)
      },
    },
  }
}
