import { randomBytes } from 'node:crypto'
import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig, runnerImport, type Plugin } from 'vite'
import { compileEarly, createChunks } from './scripts/chunks.ts'
import { keepEarlierReleases } from './scripts/earlierReleases.ts'
import { firstScript } from './scripts/firstScript.ts'
import { customerColors, customerPage, pageFiles, versionFile } from './scripts/pageFiles.ts'
import { loadTexts, splitTexts, writeStartTexts } from './scripts/texts.ts'
import type { BuildConfig } from './src/core/config/records'

// QUORVEL_BUILD names the customer's build record in config/.
const build = process.env.QUORVEL_BUILD ?? 'demo'
const buildFile = fileURLToPath(new URL(`./config/${build}.ts`, import.meta.url))

/** The router can log all that it does. Nobody reads that, so its calls are left out as well (`manualPureFunctions`). */
const withoutRouterLog: Plugin = {
  name: 'without-router-log',
  apply: 'build',
  transform: {
    filter: { id: /@uirouter.core.lib-esm.common.trace\.js$/ },
    handler: () => ({ code: 'export const trace = null, Trace = null, Category = null', map: null }),
  },
}

/** Tells one build from another: for whoever reports a fault, and for windows that are open when the next one comes. */
const buildId = randomBytes(20).toString('hex')

const record = (await runnerImport<{ default: BuildConfig }>(buildFile)).module.default

export default defineConfig(async () => ({
  plugins: [
    vue({ features: { optionsAPI: false } }),
    customerPage(record),
    customerColors(record),
    pageFiles(record),
    versionFile(buildId),
    splitTexts(),
    writeStartTexts,
    loadTexts,
    firstScript(record),
    compileEarly,
    withoutRouterLog,
    keepEarlierReleases(build),
  ],
  resolve: {
    alias: [
      { find: '@build-config', replacement: buildFile },
      { find: /^@(?=\/)/, replacement: fileURLToPath(new URL('./src', import.meta.url)) },
      // Its main files are older modules, which the browser would have to wrap.
      { find: /^dayjs(?=\/(locale|plugin)|$)/, replacement: 'dayjs/esm' },
    ],
  },
  define: { __BUILD_ID__: JSON.stringify(buildId) },
  // Else each of 3,000 texts would be a variable of its own.
  json: { stringify: true, namedExports: false },
  build: {
    target: 'es2022',
    manifest: true,
    modulePreload: { polyfill: false },
    chunkSizeWarningLimit: 1500,
    assetsInlineLimit: 2048,
    rolldownOptions: {
      checks: {
        ineffectiveDynamicImport: false, // what loads on demand may come with its area
        pluginTimings: false, // a busy machine takes long
      },
      // The router brings ways to keep a page's place that a browser doesn't need.
      treeshake: {
        moduleSideEffects: [{ test: /@uirouter/, sideEffects: false }],
        manualPureFunctions: ['locationPluginFactory', 'trace'],
      },
      output: { codeSplitting: { groups: [createChunks()] } },
    },
  },
}))
