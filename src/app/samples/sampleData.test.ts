import { TextReader, Uint8ArrayWriter, ZipWriter } from '@zip.js/zip.js'
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles, files } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Channel } from '@/platform/worker/channel'
import { setUser, store } from '@/store'
import { Toast } from '@/utils/toast'
import type { Module } from '../mapModules/Module'
import { cachedSample, fetchSample, findOffer, giveSample, hasSample } from './sampleData'

vi.mock('@/utils/publishedFiles', () => ({
  publishedFiles: async (_service: unknown, _publisher: string, names: string[]) =>
    names.map((fileName) => ({ id: fileName, fileName, size: 1, url: '' })),
}))

vi.mock('@/platform/storage/keyValueStore', async (original) => {
  const { memoryKeyValueStore } = await original<typeof import('@/platform/storage/keyValueStore')>()
  return { memoryKeyValueStore, browserKeyValueStore: memoryKeyValueStore }
})

attachFiles({ service: () => new DeviceFiles(memoryStore()), end: () => {} } as unknown as Channel)
vi.spyOn(console, 'warn').mockImplementation(() => {})
const said = vi.spyOn(Toast, 'show').mockReturnValue()

const archive = async () => {
  const writer = new ZipWriter(new Uint8ArrayWriter(), { useWebWorkers: false })
  await writer.add('Town.ovwu', new TextReader('<workspace/>'))
  return new Response(await writer.close())
}
const unreadable = () => {
  throw new Error('This file is damaged')
}

beforeEach(() => {
  said.mockClear()
  fakeService('OScene', { is3DWorkspace: () => false })
})

test.each([
  ['that come in', archive, () => ['Town'], true, []],
  ["that can't be imported", archive, unreadable, false, ['Failed to Import']],
  ['that hold nothing', archive, () => [], false, ['Failed to Import']],
  ['in a damaged archive', async () => new Response('PK'), () => [], false, ['Failed to Import']],
  ['that the network loses', () => Promise.reject(new TypeError()), () => [], false, ['Network Error']],
])('what is said of sample data %s is true', async (_, answer, importWorkspaceInfo, isThere, notices) => {
  vi.stubGlobal('fetch', answer)
  fakeService('OMap', { importWorkspaceInfo })
  const offer = {
    id: 'town',
    fileName: 'Town_EXAMPLE.zip',
    name: 'Town',
    size: 1,
    url: 'http://localhost/town',
  }
  expect(await fetchSample(offer)).toBe(isThere)
  expect(said.mock.calls.map(([text]) => text)).toEqual(notices)
  // Otherwise it would never be offered again.
  expect((await cachedSample([{ name: 'Town', mapName: 'Town' }])) !== undefined).toBe(isThere)
  await files.remove('/Quorvi')
})

test.each([
  ['CN', '湖南'],
  ['TR', 'Tovela'],
])('in %s the sample data that are offered have a name to be read', async (language, name) => {
  vi.stubGlobal('navigator', { onLine: true })
  const samples = ['湖南', 'Tovela'].map((name) => ({ name, mapName: name }))
  const module = { key: 'MAP_EDIT', getExampleName: () => samples } as unknown as Module
  expect((await findOffer(module, language))?.name).toBe(name)
})

/** What the engine does with the maps of a workspace, and who got them. */
function takeIn(maps: string[]) {
  return fakeService('OMap', {
    getMapsByFile: () => maps,
    importWorkspaceInfo: async ({ account }: { account: string }) => {
      for (const map of maps) await files.write(`${account}/Data/Map/${map}.xml`, new Uint8Array())
      return maps
    },
  })
}
const mapsOf = (userName: string) =>
  files.list(`/Quorvi/User/${userName}/Data/Map`).then(
    (found) => found.map(({ name }) => name),
    () => [],
  )

test('sample data come into an account once, whatever was deleted there since', async () => {
  const imports = takeIn(['Town'])
  const sample = '/Quorvi/Cache/Town_EXAMPLE/Town.ovwu'
  expect(await Promise.all([giveSample(sample, 'Ann'), giveSample(sample, 'Ann')])).toEqual([true, true])
  await files.remove('/Quorvi/User/Ann/Data/Map/Town.xml')
  await giveSample(sample, 'Ann')
  expect(await mapsOf('Ann')).toEqual([])
  expect(imports.filter(([name]) => name === 'importWorkspaceInfo')).toHaveLength(1)
  await giveSample(sample, 'Bob')
  expect(await mapsOf('Bob')).toEqual(['Town.xml'])
})

test('sample data go to whoever asked for them, and then to all who ask, also without a network', async () => {
  const imports = takeIn(['Harbour'])
  const offer = { id: 'harbour', fileName: 'Harbour_EXAMPLE.zip', name: 'Harbour', size: 1, url: 'http://x/' }
  await store.dispatch(setUser({ userName: 'Cy' }))
  vi.stubGlobal('fetch', async () => {
    await store.dispatch(setUser({ userName: 'Dee' }))
    return archive()
  })
  expect(await fetchSample(offer)).toBe(false)
  expect([await mapsOf('Cy'), await mapsOf('Dee')]).toEqual([['Harbour.xml'], []])

  await files.remove('/Quorvi/User/Cy/Data/Map/Harbour.xml')
  vi.stubGlobal('fetch', () => Promise.reject(new TypeError()))
  for (const userName of ['Cy', 'Dee']) {
    await store.dispatch(setUser({ userName }))
    expect(await hasSample('Harbour')).toBe(false)
    expect(await fetchSample(offer)).toBe(true)
    expect(await hasSample('Harbour')).toBe(true)
  }

  // What lay on the device for everybody was deleted; their own maps weren't.
  await files.remove('/Quorvi/Cache/Harbour_EXAMPLE')
  vi.stubGlobal('fetch', archive)
  const before = imports.length
  expect(await fetchSample(offer)).toBe(true)
  expect(imports.slice(before).map(([name]) => name)).toEqual(['getMapsByFile'])
})
