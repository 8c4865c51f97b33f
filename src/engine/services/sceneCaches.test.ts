import { expect, test } from 'vitest'
import type { FileService } from '@/platform/files/files'
import type { Http } from '@/platform/http'
import { DatasetType } from '../codes/DatasetType'
import type { SceneDocument } from '../scene/types'
import type { DeviceSession } from '../session'
import { createSceneSession } from '../session/createSceneSession'
import { createSceneCacheOperations } from './sceneCaches'

const account = '/Quorvi/User/Customer'
const folder = `${account}/Data/Datasource`
/**
 * A path counts as a folder exactly when it has its own listing in `lists`, so a new folder needs
 * a key there.
 */
const entry = (path: string) => ({
  path,
  name: path.slice(path.lastIndexOf('/') + 1),
  isDirectory: path in lists,
})

/** A datasource with a picture, heights and wells, a damaged one, and a map cache. */
const device = {
  account,
  data: {
    async openDatasource(path: string) {
      // Opening fails for this one file, yet the first test still expects Ortho from its
      // neighbour.
      if (path.includes('Broken')) throw new Error('damaged')
      const { IMAGE, DEM, POINT } = DatasetType
      return {
        datasets: [
          { name: 'Ortho', type: IMAGE },
          { name: 'Hills', type: DEM },
          { name: 'Wells', type: POINT },
        ],
      }
    },
    closeDatasource: async () => {},
  },
} as unknown as DeviceSession
const lists: Record<string, string[]> = {
  [folder]: [`${folder}/Broken.pqb`, `${folder}/Site.pqb`, `${folder}/Town.oci`],
  [`${folder}/Town.oci`]: [`${folder}/Town.oci/16`, `${folder}/Town.oci/town.oci`],
}
const files = {
  exists: async () => true,
  list: async (path: string) => lists[path]!.map(entry),
} as unknown as FileService

const served = ['https://a.example/set/tilemapresource.xml', 'https://b.example/0/0/0.png']
const http = {
  // The query is cut off before comparing, so a key in the request doesn't change the answer.
  send: async (address: string) => ({ ok: served.includes(address.replace(/\?.*/, '')) }),
} as unknown as Http

function openScene() {
  const scene = createSceneSession()
  scene.replace({ name: 'Campus', layers: [] as SceneDocument['layers'] } as SceneDocument)
  return { scene, caches: createSceneCacheOperations(device, scene, files, http) }
}

test('the globe can wear what lies in the account, and a damaged file hides nothing else', async () => {
  const { scene, caches } = openScene()
  expect((await caches.getImageCacheNames()).map(({ name }) => name)).toEqual(['Ortho@Site.pqb', 'Town.oci'])
  const [hills, ...others] = await caches.getTerrainCacheNames()
  expect(others).toEqual([])
  await caches.addTerrainCacheLayer(hills!.path, 'Hills')
  // Names are shared across kinds: the terrain layer already holds Hills, so the picture becomes
  // Hills_1.
  expect(await caches.addImageCacheLayer(`${folder}/Town.oci/town.oci`, 'Hills')).toBe('Hills_1')
  expect(scene.document!.layers.map(({ source }) => source)).toEqual([
    { data: { path: `${folder}/Site.pqb`, dataset: 'Hills' } },
    { path: `${folder}/Town.oci/town.oci` },
  ])
  await expect(caches.addImageCacheLayer('/Quorvi/User/Anna/Data/a.oci/a.oci', 'x')).rejects.toThrow()
  // Nothing is removed here because Hills is terrain; the picture is called Hills_1.
  expect(await caches.removeImageCacheLayer('Hills')).toBe(false)
  expect(await caches.removeTerrainCacheLayer('Hills')).toBe(true)
})

// The third address is not among those served, so it passes only because a tile template is
// accepted without asking the server.
test.each([
  ['https://a.example/set/', 'https://a.example/set'],
  ['https://b.example?token=secret', 'https://b.example/{z}/{x}/{y}.png'],
  ['https://c.example/{z}/{x}/{y}.png?key=secret', 'https://c.example/{z}/{x}/{y}.png'],
  ['https://silent.example', undefined],
  ['file:///etc/passwd', undefined],
])('pictures at the address %s are kept as %s', async (typed, path) => {
  const { caches } = openScene()
  expect(await caches.setImageCacheName(typed)).toBe(path !== undefined)
  // The account's own two entries come first, so slicing them off leaves what was named.
  expect((await caches.getImageCacheNames()).slice(2).map((cache) => cache.path)).toEqual(path ? [path] : [])
})
