import { defineConfig, mergeConfig } from 'vitest/config'
import vite from './vite.config'

export default defineConfig(async (environment) =>
  mergeConfig(await vite(environment), {
    test: {
      include: ['src/**/*.test.ts', 'server/**/*.test.ts', 'scripts/**/*.test.ts'],
      environment: 'jsdom',
      restoreMocks: true,
      // Their modules name each other as only a bundler understands it.
      server: { deps: { inline: [/capacitor/] } },
    },
  }),
)
