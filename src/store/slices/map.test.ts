/*
 * Runs the map operations on a real store, while fakes answer for the engine and the device's
 * files lie in memory. Each test gets a new store, but the files are attached once, so what one
 * test writes is still there for those after it. The tests follow maps through opening, saving and
 * exporting, check what reaches the state and the caller's callback, and end with the base maps of
 * several accounts.
 */
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Channel } from '@/platform/worker/channel'
import { FileTools } from '@/utils/FileTools'
import { GLOBAL } from '@/utils/GLOBAL'
import { shown } from '@/utils/toast'
import { createAppStore } from '../createAppStore'
import {
  accountBaseMaps,
  exportmap3DWorkspace,
  exportWorkspace,
  FORGET_MAP,
  openMap,
  saveMap,
  setBaseMap,
  setCurrentMap,
} from './map'
import { setUsers } from './user'

const folder = '/Quorvi/User/Customer/Data/Map'
const record = (name: string) => ({ name, path: `${folder}/${name}.xml` })

beforeAll(() => {
  const device = new DeviceFiles(memoryStore(100_000))
  attachFiles({ service: () => device, end: () => {} } as unknown as Channel)
  // `openMap` files recent maps under this value, so the list read below stands at
  // `latestMap.Customer.MAP_EDIT`.
  GLOBAL.Type = 'MAP_EDIT'
})

let store: ReturnType<typeof createAppStore>['store']
beforeEach(() => {
  // Several tests make the engine fail on purpose, and the operations log that with
  // `console.warn`.
  vi.spyOn(console, 'warn').mockReturnValue()
  fakeService('ODatasource')
  store = createAppStore().store
})

/**
 * Answers of an engine where everything succeeds; tests spread it and replace one method.
 * `getMapInfo` says "Harbour" whichever map was opened, so only the path tells maps apart.
 */
const engine = {
  openMapName: () => true,
  openMapByName: () => true,
  getMapInfo: () => ({ name: 'Harbour' }),
  getLayersByType: () => [{ name: 'Notes@Label_Customer#' }, { name: 'Notes@Label_anna#' }],
  saveMapName: (name: string): unknown => name,
}

test('a map used again changes places with the last one, and one that has gone leaves the list', async () => {
  fakeService('OMap', engine)
  for (const name of ['A', 'B', 'C', 'A']) await store.dispatch(openMap(record(name)))
  // The fifth character from the end is the one before ".xml", which is the whole name as long as
  // names have one letter.
  const recent = () => store.getState().map.latestMap.Customer?.MAP_EDIT?.map(({ path }) => path?.at(-5))
  // After A, B and C the list is C, B, A. Opening A again swaps it with C and leaves B in the
  // middle; moving A to the front would give A, C, B.
  expect(recent()).toEqual(['A', 'B', 'C'])
  expect(store.getState().map.currentMap.path).toBe(record('A').path)
  store.dispatch(FORGET_MAP(record('B').path))
  expect(recent()).toEqual(['A', 'C'])
  // It is still on the screen, and is saved as one without a file.
  store.dispatch(FORGET_MAP(record('A').path))
  expect(store.getState().map.currentMap).toMatchObject({ name: 'Harbour', path: '' })
})

// The row without a sidecar has to come first, because the other rows write Harbour.exp and it
// stays. In the last row the account is Customer: the template in anna's folder and the path that
// climbs out with ".." are dropped, the other two entries are kept, and the name "Fake" doesn't
// replace the engine's.
test.each([
  ['is missing', undefined, {}],
  ['is damaged', '{"Template":', {}],
  [
    'leads elsewhere',
    JSON.stringify({
      name: 'Fake',
      Template: 'anna/Data/Template/Trees.xml',
      Resources: 'Customer/Data/Symbol/Port',
      Datasources: [{ Server: 'Customer/../anna/a.pqb' }, { Server: 'Customer/Data/Datasource/b.pqb' }],
    }),
    { Resources: 'Customer/Data/Symbol/Port', Datasources: [{ Server: 'Customer/Data/Datasource/b.pqb' }] },
  ],
])('a map opens although its sidecar %s', async (_, sidecar, known) => {
  fakeService('OMap', engine)
  if (sidecar) await FileTools.writeFile(`${folder}/Harbour.exp`, sidecar)
  const map = await store.dispatch(openMap(record('Harbour')))
  expect(map).toEqual({ ...record('Harbour'), ...known })
  expect(store.getState().map.currentMap).toEqual(map)
})

test('a map that the engine refuses is reported to whoever waits for it', async () => {
  // A refusal makes `readMap` throw; `openMap` catches that and gives false to both the callback
  // and the caller.
  fakeService('OMap', { ...engine, openMapName: () => false })
  const done = vi.fn()
  expect(await store.dispatch(openMap(record('Harbour'), done))).toBe(false)
  expect(done).toHaveBeenCalledWith(false)
})

test('a saved map is the current one, and only the own tagging layers are named beside it', async () => {
  const calls = fakeService('OMap', { ...engine, saveMapName: () => 'Harbour_1' })
  await store.dispatch(setCurrentMap({ ...record('Harbour'), Template: 'Customer/T.xml', missing: [] }))
  expect(await store.dispatch(saveMap({ mapName: 'Harbour' }))).toBe('Harbour_1')
  // The engine chose another name than the open map had, so the earlier fields aren't merged in:
  // `missing` is gone, and only the template is carried over.
  expect(store.getState().map.currentMap).toEqual({ ...record('Harbour_1'), Template: 'Customer/T.xml' })
  const beside = { filterLayers: ['Notes@Label_Customer#'], Template: 'Customer/T.xml' }
  expect(calls.at(-1)).toEqual(['saveMapName', 'Harbour', '', beside, false, false, true])
})

// Only a string that isn't empty counts as a saved name. `savedMap` throws any other answer
// itself, so all three rows end in the same catch.
test.each<[string, () => unknown]>([
  ['answers a failure', () => new Error('full')],
  ['answers nothing', () => ''],
  [
    'fails',
    () => {
      throw new Error('full')
    },
  ],
])('when saving %s, the map stays as it was', async (_, saveMapName) => {
  fakeService('OMap', { ...engine, saveMapName })
  await store.dispatch(setCurrentMap(record('Harbour')))
  const done = vi.fn()
  expect(await store.dispatch(saveMap({ mapName: 'Pier' }, done))).toBeUndefined()
  expect(done).toHaveBeenCalledWith(false)
  // Nothing was dispatched, so neither the name "Pier" nor an empty path has reached the open map.
  expect(store.getState().map.currentMap).toEqual(record('Harbour'))
})

test('an export leaves its archive alone behind, and a second one has to wait', async () => {
  const files = async (path: string) => (await FileTools.getPathList(path)).map(({ name }) => name)
  const out = '/Quorvi/User/Customer/ExternalData/ExportData'
  // The archive's name comes from the folder in `outPath`, here Harbour. That folder already holds
  // a file of the user's, which must survive the export.
  await FileTools.writeFile(`${out}/Harbour/notes.txt`, 'mine')
  fakeService('OMap', {
    exportWorkspaceByMap: (_: string, target: string) => FileTools.writeFile(target, 'workspace'),
  })
  const request = { maps: ['Harbour'], outPath: `${out}/Harbour/Harbour.oxwu`, isOpenMap: true }
  const done = vi.fn()
  // Not awaited yet: the operation marks itself as running before its first pause, so the next
  // call is refused. Awaiting it here would let both succeed.
  const first = store.dispatch(exportWorkspace(request, done))
  expect(await store.dispatch(exportWorkspace(request))).toBe(false)
  await first
  expect(done).toHaveBeenCalledWith(true, `${out}/Harbour.zip`)
  expect(await files(out)).toEqual(['Harbour', 'Harbour.zip'])
  expect(await files(`${out}/Harbour`)).toEqual(['notes.txt'])
  expect(await files('/Quorvi/User/Customer/Data/Temp')).toEqual([])
  // The one message belongs to the refused call; the export that succeeded shows none.
  await vi.waitFor(() => expect(shown.now().map(({ text }) => text)).toEqual([' Please try again later']))
})

test('a scene is packed beside the map of its name that waits for a friend', async () => {
  const waiting = '/Quorvi/User/Customer/Data/Temp/Harbour'
  await FileTools.writeFile(`${waiting}.zip`, 'the map')
  fakeService('OScene', {
    export3DScenceName: (name: string, target: string) => FileTools.writeFile(`${target}/${name}`, 'scene'),
  })
  const done = vi.fn()
  await store.dispatch(exportmap3DWorkspace({ name: 'Harbour' }, done))
  // Harbour.zip is taken, so the scene gets the next free name.
  expect(done).toHaveBeenCalledWith(true, `${waiting}_1.zip`)
  expect(await FileTools.readFile(`${waiting}.zip`)).toBe('the map')
})

// The first two accounts have no id and are told apart by user name, the third by its id. Each
// must still see the initial list after the accounts before it have saved their own.
test('every account has base maps of its own, also without an id', async () => {
  const begun = accountBaseMaps(store.getState())
  const accounts = [
    { userType: 'probation_user', userName: 'Customer' },
    { userType: 'Zandor_common_user', userName: 'anna' },
    { userType: 'common_user', userName: 'ben', userId: '12345678' },
  ]
  for (const account of accounts) {
    await store.dispatch(setUsers([account]))
    // `toBe` asks for the very same array, so the account is reading the shared default and not a
    // list saved for another one.
    expect(accountBaseMaps(store.getState())).toBe(begun)
    await store.dispatch(setBaseMap({ baseMaps: [{ ...begun[0]!, mapName: account.userName }] }))
  }
  // Going back to anna shows that her list outlasted the change of account and wasn't overwritten
  // by ben's.
  await store.dispatch(setUsers([accounts[1]!]))
  expect(accountBaseMaps(store.getState()).map(({ mapName }) => mapName)).toEqual(['anna'])
})
