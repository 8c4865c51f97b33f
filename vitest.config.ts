import { fileURLToPath } from 'node:url'
import { defineConfig } from 'vitest/config'

export default defineConfig({
  resolve: {
    alias: { '@': fileURLToPath(new URL('./src', import.meta.url)) },
    extensions: ['.web.tsx', '.web.ts', '.web.js', '.tsx', '.ts', '.mjs', '.js', '.json'],
  },
  define: { __DEV__: 'true' },
  // Without a browser, a file that is fetched by its address is read from the disk.
  plugins: [
    {
      name: 'addresses-on-disk',
      enforce: 'pre',
      load: (id) => (id.endsWith('?url') ? `export default ${JSON.stringify(id.slice(0, -4))}` : undefined),
    },
  ],
  test: {
    include: ['{src,host,service}/**/*.test.{ts,tsx}'],
    environment: 'node',
    // Some tests do real work on data files, also on a machine that has much else to do.
    testTimeout: 60_000,
    hookTimeout: 60_000,
    // These packages leave file endings to the bundler.
    server: { deps: { inline: [/@react-navigation/, /react-native/] } },
  },
})
