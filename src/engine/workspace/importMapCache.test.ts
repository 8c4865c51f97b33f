/*
 * Checks that a map cache arrives with nothing but its index and the levels named there, and that
 * the copy can serve as an image layer of a scene. Both tests work on files kept in memory, with
 * the source under `/in`.
 */
import { expect, test } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { createSceneCacheOperations } from '../services/sceneCaches'
import { createSceneSession } from '../session/createSceneSession'
import { importMapCache } from './importMapCache'

/**
 * A level's name is also its exponent: '3' gives 156543.0339 / 2 ** 3, about 19567.88 units per
 * pixel, and each level further halves that.
 */
const index = (
  ...levels: string[]
) => `<TileMap><SRS>EPSG:3857</SRS><BoundingBox minx="9" miny="49" maxx="10" maxy="50"/>
<TileFormat width="256" height="256" extension="png"/>
<TileSets>${levels.map((level) => `<TileSet href="${level}" units-per-pixel="${156543.0339 / 2 ** Number(level)}"/>`).join('')}</TileSets></TileMap>`

test('a map cache comes in with its own tiles alone, or not at all', async () => {
  const files = new DeviceFiles(memoryStore(100_000)) as unknown as FileService
  // Both indexes name level 3, but nothing lies in a folder `4`, so `Half.oci` can't be complete.
  // No index names `notes.txt`, so it must stay behind.
  const put = {
    'Town.oci': index('3'),
    '3/4/5.png': 'tile',
    'notes.txt': 'private',
    'Half.oci': index('3', '4'),
  }
  for (const [name, text] of Object.entries(put)) await files.write(`/in/${name}`, text)
  expect(await importMapCache(files, '/in/Town.oci', '/data/Town.oci')).toBe(true)
  expect((await files.list('/data/Town.oci')).map(({ name }) => name).sort()).toEqual(['3', 'Town.oci'])
  await expect(importMapCache(files, '/in/Half.oci', '/data/Half.oci')).rejects.toThrow('level 4 is missing')
  // Level 3 of `Half.oci` is copied before level 4 is missed, but to a folder aside, so nothing of
  // it shows up here.
  expect((await files.list('/data')).map(({ name }) => name)).toEqual(['Town.oci'])
})

test('a map cache of the account can be laid on the ground of a scene', async () => {
  const files = new DeviceFiles(memoryStore(100_000)) as unknown as FileService
  const account = '/Quorvi/User/anna'
  await files.write('/in/Town.oci', index('3'))
  await files.write('/in/3/4/5.png', 'tile')
  await importMapCache(files, '/in/Town.oci', `${account}/Data/Datasource/Town.oci`)
  const scene = createSceneSession()
  const view = { x: 0, y: 0, z: 9, heading: 0, pitch: 0 }
  scene.replace({ name: 'Quay', camera: view, base: 0, layers: [], marks: [], routes: [] })
  const caches = createSceneCacheOperations({ account } as never, scene, files)
  const path = `${account}/Data/Datasource/Town.oci/Town.oci`
  expect(await caches.getImageCacheNames()).toEqual([{ name: 'Town.oci', path }])
  expect(await caches.addImageCacheLayer(path, 'Town')).toBe('Town')
  // The scene began without layers, and arrays must match in length too, so this is the one just
  // added.
  expect(scene.document?.layers).toMatchObject([{ kind: 'image', source: { path } }])
})
