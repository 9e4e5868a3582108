import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig, runnerImport, type Plugin } from 'vite'
import { createFirstChunks, preloadTexts } from './scripts/chunks.ts'
import { pageFiles } from './scripts/pageFiles.ts'
import type { BuildConfig } from './src/core/config/records'

// QUORVEL_BUILD names the customer's build record in config/.
const build = process.env.QUORVEL_BUILD ?? 'demo'
const buildFile = fileURLToPath(new URL(`./config/${build}.ts`, import.meta.url))

/** Writes the customer's title and colour into the page. */
const customerPage = ({ title, theme_color }: BuildConfig): Plugin => ({
  name: 'customer-page',
  transformIndexHtml: (html) => html.replaceAll('%TITLE%', title).replaceAll('%THEME_COLOR%', theme_color),
})

const record = (await runnerImport<{ default: BuildConfig }>(buildFile)).module.default

export default defineConfig(async () => ({
  plugins: [vue(), customerPage(record), pageFiles(record), preloadTexts],
  resolve: {
    alias: {
      '@build-config': buildFile,
      '@': fileURLToPath(new URL('./src', import.meta.url)),
    },
  },
  build: {
    target: 'es2022',
    manifest: true,
    chunkSizeWarningLimit: 1500,
    assetsInlineLimit: 2048,
    rolldownOptions: { output: { codeSplitting: { groups: [createFirstChunks()] } } },
  },
}))
