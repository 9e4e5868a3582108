import { availableParallelism } from 'node:os'
import { defineConfig, mergeConfig } from 'vitest/config'
import { waits } from './scripts/waits.mjs'
import vite from './vite.config.ts'

export default defineConfig(async (environment) =>
  mergeConfig(await vite(environment), {
    test: {
      projects: [
        // Files share a worker's compiled modules, but no state: a third of the work.
        {
          extends: true,
          test: { name: 'client', include: ['src/**/*.test.ts'], environment: 'jsdom', pool: 'vmForks' },
        },
        { extends: true, test: { name: 'server', include: ['{server,scripts}/**/*.test.ts'], environment: 'node' } },
      ],
      // A single worker would get all files at once, and they would share their state.
      maxWorkers: Math.max(2, availableParallelism() - 1),
      setupFiles: ['scripts/unitSetup.ts'],
      restoreMocks: true,
      testTimeout: waits.unitTest,
      hookTimeout: waits.unitTest,
      expect: { poll: { timeout: waits.one } },
      // Their modules name each other as only a bundler understands it.
      server: { deps: { inline: [/capacitor/] } },
    },
  }),
)
