import { join } from 'node:path'
import { defineConfig } from 'vite'
import { home, sharedDataFolder } from '../../host/home.mjs'

/** The part of the application's engine with which the service looks through what a team has shared. */
export default defineConfig({
  root: home,
  resolve: { alias: { '@': join(home, 'src') } },
  define: { __DEV__: 'false' },
  build: {
    ssr: 'service/sharedData/worker.ts',
    outDir: sharedDataFolder,
    emptyOutDir: true,
    copyPublicDir: false,
    target: 'node20',
    rolldownOptions: { output: { entryFileNames: 'worker.mjs', chunkFileNames: '[name]-[hash].mjs' } },
  },
})
