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
  workers: process.env.WORKERS ? Number(process.env.WORKERS) : availableParallelism(),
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
      ],
    },
  },
})
