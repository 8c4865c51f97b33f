import { join } from 'node:path'
import { defineConfig } from 'vite'
import { home, sharedDataFolder } from '../../host/home.mjs'

/** The part of the application's engine with which the service looks through what a team has shared. */
export default defineConfig({
  root: home,
  resolve: { alias: { '@': join(home, 'src') } },
  define: { __DEV__: 'false' },
  build: {
    ssr: true,
    outDir: sharedDataFolder,
    emptyOutDir: true,
    copyPublicDir: false,
    target: 'node20',
    rolldownOptions: {
      input: {
        worker: 'service/sharedData/worker.ts',
        analyst: 'service/sharedData/analyses/worker.ts',
      },
      output: { entryFileNames: '[name].mjs', chunkFileNames: '[name]-[hash].mjs' },
    },
  },
})
