/*
 * Runs the search over real files in a temporary folder: two damaged archives, a sample, and a
 * datasource whose view never ends. The first two tests ask directly in this thread, the last one
 * through the worker with its time limit. The folders for unpacked data are shared by the tests,
 * so what one has unpacked the next finds there.
 */
import { existsSync } from 'node:fs'
import { mkdtemp, rm, writeFile } from 'node:fs/promises'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { Uint8ArrayReader, Uint8ArrayWriter, ZipWriter } from '@zip.js/zip.js'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { DataFile } from '@/engine/data/DataFile'
import { StoredDatabase } from '@/engine/data/storage/StoredDatabase'
import { buildSharedData } from '../../host/build.mjs'
import { createSharedDataSearch } from './createSharedDataSearch.mjs'
import { diskStore } from './diskStore'
import { SharedData } from './SharedData'
import type { SharedArchive } from './unpackData'

async function zipped(name: string, content: Uint8Array) {
  const zip = new ZipWriter(new Uint8ArrayWriter(), { useWebWorkers: false })
  await zip.add(name, new Uint8ArrayReader(content))
  return zip.close()
}

let folder: string
let archives: SharedArchive[]
beforeAll(async () => {
  folder = await mkdtemp(join(tmpdir(), 'quorvi-shared-'))
  const [damaged, damagedRoads] = [join(folder, 'damaged.zip'), join(folder, 'roads.zip')]
  await writeFile(damaged, 'damaged')
  await writeFile(damagedRoads, await zipped('roads.onm', Buffer.from('damaged')))
  // Numbers name the folders: 2 belongs to the sample, the only one from which the tests expect an
  // answer.
  archives = [damaged, damagedRoads, 'samples/Tovela_EXAMPLE.zip'].map((archive, n) => ({
    name: archive,
    archive,
    folder: join(folder, `${n}`),
  }))
})
afterAll(() => rm(folder, { recursive: true }))

/**
 * Hoisted because the mock below is moved above the imports and reads it.
 */
const disk = vi.hoisted(() => ({ free: Number.POSITIVE_INFINITY }))
vi.mock('node:fs/promises', async (original) => ({
  ...(await original<object>()),
  // With blocks of one byte, `free` is the number of free bytes.
  statfs: async () => ({ bavail: disk.free, bsize: 1 }),
}))

test('nothing is unpacked while the disk is nearly full, and everything once it has room again', async () => {
  vi.spyOn(console, 'warn').mockImplementationOnce(() => {})
  const shared = new SharedData()
  const find = () => shared.findPlaces(archives.slice(2), { text: 'muzeo', near: [10, 50], limit: 5 })
  // Below the 1,048,576,000 bytes that must stay free, so unpacking throws before it makes a
  // folder, and the next call can try again.
  disk.free = 1e8
  expect(await find()).toEqual([])
  disk.free = Number.POSITIVE_INFINITY
  expect(await find()).toHaveLength(1)
})

test('places and ways come out of what is shared, beside damaged files, and quicker the next time', async () => {
  // The second round starts with a new object on folders already filled.
  for (const shared of [new SharedData(), new SharedData()]) {
    const find = async (text: string) =>
      (await shared.findPlaces(archives, { text, near: [10, 50], limit: 5 }))[0]
    const [museum, station] = [await find('muzeo'), await find('gara')]
    expect(museum).toMatchObject({ name: 'Muzeo Tovela', address: 'Orva Ring 21' })
    const [from, to] = [museum, station].map((place) => [place!.location.x, place!.location.y])
    const way = await shared.findWay(archives, from!, to!)
    expect(way?.steps.map(({ road }) => road)).toEqual(['Orva Ring', 'Ponta Orva', 'Gara Vai'])
    expect(await shared.findWay(archives, from!, [20, 50])).toBeNull()
    expect(existsSync(join(folder, '2'))).toBe(true)
  }
})

/** Another program's view that counts on and on, and finds nothing. */
const endless = `CREATE VIEW Endless AS WITH RECURSIVE n(id) AS (SELECT 1 UNION ALL SELECT id + 1 FROM n)
  SELECT id, NULL AS shape, 'Muzeo' AS NAME FROM n WHERE id < 0;
INSERT INTO gpkg_contents (table_name, data_type, identifier, srs_id) VALUES ('Endless', 'features', 'Endless', 4326);
INSERT INTO gpkg_geometry_columns VALUES ('Endless', 'shape', 'POINT', 4326, 0, 0);`

test('a file that never ends keeps nobody from finding places in the others, and is left out from then on', async () => {
  // The search starts the built worker, so it has to be built first.
  buildSharedData()
  const path = join(folder, 'Endless.pqb')
  await DataFile.create(diskStore, path, '')
  const stored = await StoredDatabase.open(diskStore, path)
  stored.db.script(endless)
  await stored.close()

  const warned = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const shared = [{ name: 'Endless.pqb', archive: path, folder: join(folder, 'endless') }, ...archives]
  // In the first round the worker is ended after 3 seconds without progress, the folder emptied
  // and the questions sent again. The second limit is longer than the 60 seconds of the test, so
  // it passes only if the file stays left out.
  for (const mostTime of [3000, 100_000]) {
    const search = createSharedDataSearch(mostTime)
    const find = () => search.findPlaces(shared, { text: 'muzeo', near: [10, 50], limit: 5 })
    // Both questions wait when the worker ends, and both must be answered by the next one.
    const found = await Promise.all([find(), find()])
    expect(found.map(([place]) => place?.name)).toEqual(['Muzeo Tovela', 'Muzeo Tovela'])
    await search.close()
  }
  expect(warned).toHaveBeenCalledWith(expect.stringMatching(/^“Endless.pqb” .* left out/))
}, 60_000)
