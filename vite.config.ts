import { fileURLToPath } from 'node:url'
import vue from '@vitejs/plugin-vue'
import { defineConfig } from 'vite'

// QUORVEL_BUILD names the customer's build record in config/.
const build = process.env.QUORVEL_BUILD ?? 'demo'

export default defineConfig({
  plugins: [vue()],
  resolve: {
    alias: {
      '@build-config': fileURLToPath(new URL(`./config/${build}.ts`, import.meta.url)),
      '@': fileURLToPath(new URL('./src', import.meta.url)),
    },
  },
  build: { target: 'es2022', manifest: true, chunkSizeWarningLimit: 1500, assetsInlineLimit: 2048 },
})
