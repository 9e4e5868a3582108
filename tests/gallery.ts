import { copyFileSync, existsSync, mkdirSync, renameSync } from 'node:fs'
import { resolve } from 'node:path'
import { setTimeout as wait } from 'node:timers/promises'
import { build } from 'vite'
import { waits } from '../scripts/waits.mjs'
import { test as base } from './fixtures'

// Emptied before each run.
const folder = resolve('test-results/journeys/gallery')
const built = `${folder}/client`

/** The gallery isn't part of the product, so the first journey that needs it builds it, and the others wait. */
async function buildGallery() {
  if (mkdirSync(folder, { recursive: true })) {
    const outDir = `${folder}/unfinished`
    await build({ logLevel: 'error', build: { outDir, emptyOutDir: true, rollupOptions: { input: 'gallery.html' } } })
    copyFileSync(`${outDir}/gallery.html`, `${outDir}/index.html`) // a server has a first page
    renameSync(outDir, built)
  }
  while (!existsSync(built)) await wait(100)
  return built
}

/** For journeys that test single components together with the real server. */
export const test = base.extend({
  distDir: [async ({}, use) => use(await buildGallery()), { scope: 'test', timeout: waits.journey }],
  page: async ({ open }, use) => use(await open(null, 'about:blank')),
})
