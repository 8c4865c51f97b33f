import { join } from 'node:path'
import { runnerImport } from 'vite'

export const home = join(import.meta.dirname, '..')

/** A script of this folder that works with the application's own parts. */
export async function load(/** @type {string} */ file) {
  const { module } = await runnerImport(join(home, 'samples', file), {
    root: home,
    configFile: false,
    resolve: { alias: { '@': join(home, 'src') } },
  })
  return /** @type {Record<string, (...args: unknown[]) => Promise<void>>} */ (module)
}
