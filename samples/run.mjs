import { join } from 'node:path'
import { createServer } from 'vite'

export const home = join(import.meta.dirname, '..')

/** Calls a script of this folder that works with the application's own parts. */
export async function run(
  /** @type {string} */ file,
  /** @type {string} */ name,
  /** @type {unknown[]} */ ...args
) {
  const server = await createServer({
    root: home,
    configFile: false,
    resolve: { alias: { '@': join(home, 'src') } },
    server: { middlewareMode: true, watch: null, ws: false },
    optimizeDeps: { noDiscovery: true },
    appType: 'custom',
  })
  try {
    await (await server.ssrLoadModule(`/samples/${file}`))[name](...args)
  } finally {
    await server.close()
  }
}
