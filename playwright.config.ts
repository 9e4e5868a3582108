import { availableParallelism } from 'node:os'
import { defineConfig } from '@playwright/test'
import { findTestBrowser } from './scripts/chromium.mjs'
import { waits } from './scripts/waits.mjs'

// The demo data's times and the browser's belong to one place.
process.env.TZ = 'Europe/Paris'

export default defineConfig({
  testDir: 'tests',
  testMatch: '**/*.journey.ts',
  outputDir: 'test-results/journeys',
  fullyParallel: true,
  // Each browser keeps more than one processor busy. With as many browsers as processors, all only wait longer.
  workers: process.env.WORKERS ? Number(process.env.WORKERS) : Math.ceil(availableParallelism() * 0.6),
  timeout: waits.journey,
  expect: { timeout: waits.one },
  use: {
    actionTimeout: waits.one,
    locale: 'fr-FR',
    timezoneId: 'Europe/Paris',
    viewport: { width: 1280, height: 800 },
    screenshot: 'only-on-failure',
    launchOptions: {
      executablePath: findTestBrowser(),
      args: [
        '--disable-gpu',
        '--disable-background-networking',
        '--disable-component-update',
        '--disable-sync',
        '--no-first-run',
        '--js-flags=--no-maglev,--no-turbofan', // no page is open for long enough to gain from being compiled again
      ],
    },
  },
})
