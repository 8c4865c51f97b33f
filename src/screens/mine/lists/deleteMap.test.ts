/*
 * Runs the deletion of maps and the clearing at start against files held in memory, with a fake
 * engine service that records its calls. Before each test the same small home is built again: a
 * saved map, the remains of a deleted one, and symbols of several origins. The tests then compare
 * the recorded calls and the names that are left.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { fakeService } from '@/bridge/fakeService'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import { attachFiles } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { Channel } from '@/platform/worker/channel'
import { FileTools } from '@/utils/FileTools'
import { clearLeftByMaps } from './clearLeftByMaps'
import { deleteMap } from './deleteMap'

/**
 * Shared by all tests, hence the emptying in beforeEach.
 */
const device = new DeviceFiles(memoryStore(100_000))
attachFiles({ service: () => device, end: () => {} } as unknown as Channel)

const home = '/Quorvi/User/Customer'
/**
 * Names come in the order of the folders asked for, not of completion.
 */
const left = async (...folders: string[]) =>
  (await Promise.all(folders.map((folder) => FileTools.getDirectoryContent(`${home}/Data/${folder}`))))
    .flat()
    .map(({ name }) => name)

beforeEach(async () => {
  await FileTools.deleteFile(home)
  const beside = (template: string) =>
    JSON.stringify({ Template: `Customer/Data/Template/${template}.xml`, OwnTemplate: true })
  // Only "Never saved.sym" has no map and equals the workspace's symbols. Quay.sym has its map,
  // Trees.sym differs, and for Trees.lsl there is no usual file to compare with.
  const texts = {
    'DefaultData/Workspace/Workspace.sym': 'usual',
    'Data/Map/Quay.xml': '',
    'Data/Map/Quay.exp': beside('Cranes'),
    'Data/Map/Gone.exp': beside('Pumps'),
    'Data/Template/Cranes.xml': '',
    'Data/Template/Pumps.xml': '',
    'Data/Symbol/Quay.sym': 'usual',
    'Data/Symbol/Never saved.sym': 'usual',
    'Data/Symbol/Trees.sym': 'own',
    'Data/Symbol/Trees.lsl': 'own',
  }
  for (const [path, text] of Object.entries(texts)) await FileTools.writeFile(`${home}/${path}`, text)
})

test('a deleted map takes along its template and what stands beside it', async () => {
  const calls = fakeService('OMap', { forgetDeletedMap: () => true })
  expect(await deleteMap(`${home}/Data/Map/Quay.xml`)).toBe(true)
  expect(calls).toEqual([['forgetDeletedMap', `${home}/Data/Map/Quay.xml`]])
  expect(await left('Map', 'Template')).toEqual(['Gone.exp', 'Pumps.xml'])
})

test('the next start deletes the rest of a map, and symbols that no map needs and nobody has made', async () => {
  const calls = fakeService('OMap', { forgetDeletedMap: () => true })
  await clearLeftByMaps()
  // The engine is told the map's path, derived from Gone.exp, although no such xml exists.
  expect(calls).toEqual([['forgetDeletedMap', `${home}/Data/Map/Gone.xml`]])
  expect(await left('Map', 'Template')).toEqual(['Quay.exp', 'Quay.xml', 'Cranes.xml'])
  expect(await left('Symbol')).toEqual(['Quay.sym', 'Trees.lsl', 'Trees.sym'])
})

test('a map that comes in during the start keeps what stands beside it', async () => {
  const calls = fakeService('OMap', { forgetDeletedMap: () => true })
  const list = FileTools.getPathListByFilter
  // Only the first listing, that of the maps, is replaced. Gone.xml is written after it was taken,
  // so the map is absent from the saved ones and just the later look at the file spares its
  // sidecar.
  vi.spyOn(FileTools, 'getPathListByFilter').mockImplementationOnce(async (...asked) => {
    const found = await list(...asked)
    await FileTools.writeFile(`${home}/Data/Map/Gone.xml`, '')
    return found
  })
  await clearLeftByMaps()
  expect(calls).toEqual([])
  expect(await left('Map')).toEqual(['Gone.exp', 'Gone.xml', 'Quay.exp', 'Quay.xml'])
})
