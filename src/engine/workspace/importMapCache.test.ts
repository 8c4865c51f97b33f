import { expect, test } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { importMapCache } from './importMapCache'

const index = (
  ...levels: string[]
) => `<TileMap><SRS>EPSG:3857</SRS><BoundingBox minx="9" miny="49" maxx="10" maxy="50"/>
<TileFormat width="256" height="256" extension="png"/>
<TileSets>${levels.map((level) => `<TileSet href="${level}" units-per-pixel="${156543.0339 / 2 ** Number(level)}"/>`).join('')}</TileSets></TileMap>`

test('a map cache comes in with its own tiles alone, or not at all', async () => {
  const files = new DeviceFiles(memoryStore(100_000)) as unknown as FileService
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
  expect((await files.list('/data')).map(({ name }) => name)).toEqual(['Town.oci'])
})
