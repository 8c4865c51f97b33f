/*
 * Checks how a map's own symbol library and the packaged ones work together, using in-memory files
 * and the real packaged libraries from disk. Adding or importing writes the map's own library and
 * redraws, and the tests look at the result through findSymbol or the listing operations.
 */
import { readFile } from 'node:fs/promises'
import { beforeEach, expect, test, vi } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Remote } from '@/platform/worker/channel'
import type { DataService } from '../data/types'
import { newMap } from '../document/newMap'
import type { Session } from '../session'
import { createSession } from '../session/createSession'
import { findSymbol } from '../symbols/symbolSet'
import type { MarkerSymbol, SymbolLibrary } from '../symbols/types'
import { createSymbolOperations } from './symbolLibraries'

// The packaged libraries are fetched by address; here that address is read as a path below the
// public folder.
vi.stubGlobal('fetch', async (address: string) => new Response(await readFile(`public${address}`)))

/**
 * Its id is also that of the packaged "Triangulation point", so every adding of it meets a taken
 * id.
 */
const post: MarkerSymbol = { id: 1, name: 'My post', box: 10, paths: [{ d: 'M0 0h10v10z', fill: 'color' }] }
const own: SymbolLibrary = {
  format: 'quorvi-symbols',
  version: 1,
  kind: 'marker',
  root: { name: 'Mine', symbols: [post], groups: [] },
}

let files: FileService
let session: Session
let symbols: ReturnType<typeof createSymbolOperations>
beforeEach(async () => {
  files = new DeviceFiles(memoryStore()) as unknown as FileService
  await files.write('/Mine.sym', JSON.stringify(own))
  session = createSession({} as Remote<DataService>)
  // The map needs its name before the operations are made, since they start drawing at once and
  // look for its library by that name.
  session.replace(newMap('Harbour'))
  symbols = createSymbolOperations(session, files)
})
/**
 * Looks in the set of symbols that is drawn with now, which isn't tied to a session.
 */
const drawn = (id: number) => findSymbol('marker', id)?.name

test('a map draws with the symbols that the application brings, until it gets its own', async () => {
  await vi.waitFor(() => expect(drawn(1)).toBe('Triangulation point'))
  expect(await symbols.isInSymbolLib('marker', 1)).toBe(true)
  expect(await symbols.addSymbolFromFile('Harbour', '/Mine.sym', 1, true)).toBe(true)
  expect(drawn(1)).toBe('My post')
  // Port has no library, so Harbour's symbol must give way to the packaged one. The redraw runs in
  // the background, hence the waiting.
  session.replace(newMap('Port'))
  await vi.waitFor(() => expect(drawn(1)).toBe('Triangulation point'))
})

test('a symbol that must not replace another comes in under an id of its own', async () => {
  await symbols.addSymbolFromFile('Harbour', '/Mine.sym', 1, false)
  const all = await symbols.findSymbolsByGroups('point', '')
  expect(all.find(({ id }) => id === 1)?.name).toBe('Triangulation point')
  expect(all.filter(({ name }) => name === 'My post')).toMatchObject([{ type: 'marker' }])
  // The file has no symbol 77, so there is nothing to add.
  expect(await symbols.addSymbolFromFile('Harbour', '/Mine.sym', 77, false)).toBe(false)
})

test('a library comes into a map under the name that readers know', async () => {
  // The map has no library yet, so the file's becomes its own, with the root renamed from "Mine".
  await symbols.importSymbolLibrary('Harbour', '/Mine.sym', true)
  const groups = await symbols.getSymbolGroups('', '')
  expect(groups.map(({ name }) => name)).toEqual(['点符号库', '线型符号库', '填充符号库'])
  // Just the imported symbol: a map's own library stands in for the packaged one in listings and
  // isn't mixed with it.
  expect(await symbols.findSymbolsByGroups(groups[0].type, groups[0].path)).toHaveLength(1)
})
