/*
 * Puts a global `town` on the page, whose `bring` unpacks a fetched archive into a cache folder of
 * the same name and then stores the consent and the language.
 */
import { engine } from '../../src/bridge/engine'
import { files } from '../../src/platform/files/files'
import { persistor, setAgreeToProtocol, setLanguage, store } from '../../src/store'

/** Lays the town's sample data where Home looks for what was fetched before. */
async function bring(address: string, language: Parameters<typeof setLanguage>[0] = 'EN'): Promise<void> {
  await engine()
  const archive = '/Quorvi/Cache/Tovela_EXAMPLE.zip'
  await files.write(archive, new Uint8Array(await (await fetch(address)).arrayBuffer()))
  await files.unzip(archive, archive.replace('.zip', ''))
  await files.remove(archive)
  // Called before the two changes, while its result is awaited after them.
  const keep = persistor.keepChanges()
  await store.dispatch(setAgreeToProtocol(true))
  await store.dispatch(setLanguage(language, true))
  await keep()
}

const town = { bring }
export type Town = typeof town
Object.assign(globalThis, { town })
