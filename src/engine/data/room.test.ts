/*
 * Checks that deleting data shrinks the file itself and spares the other dataset. Every test
 * starts with a fresh file holding a small and a large dataset, whose long notes let the size tell
 * whether the large one is still in there. The room may come back some time after the deletion is
 * answered, so the tests poll for the size.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { wgs84 } from '../geometry/crs'
import { DataFiles } from './DataFiles'
import { plainField } from './plainField'
import type { DataHandle } from './storage/DataHandle'
import { memoryStore } from './storage/memoryStore'
import { StoredDatabase } from './storage/StoredDatabase'

const path = '/Site.pqb'
const million = 1e6
/** However busy the machine is. */
const soon = { timeout: 30_000 }

let files: Map<string, DataHandle>
let data: DataFiles

const size = (name = path) => files.get(name)!.getSize()

beforeEach(async () => {
  files = new Map()
  data = new DataFiles(memoryStore(files))
  await data.createDatasource(path)
  await data.openDatasource(path)
  const fields = [plainField('NOTE', FieldType.TEXT)]
  for (const [name, count] of Object.entries({ Kept: 10, Large: 1000 })) {
    // 1000 notes of 3000 characters take over three million bytes, while the ten of `Kept` take
    // about 30,000, well below the half million expected after the deletion.
    const wells = Array.from({ length: count }, (_, n) => ({
      geometry: { type: 'Point' as const, coordinates: [n / 10, 50] },
      values: { NOTE: 'x'.repeat(3000) },
    }))
    await data.createDataset(path, { name, type: DatasetType.POINT, crs: wgs84, fields }, wells)
    const everything = { left: 0, bottom: 0, right: 180, top: 90 }
    await data.view({ path, dataset: name }, { bounds: everything, crs: wgs84, pixel: 0.001 })
  }
})

const stillThere = async () => (await data.dataset({ path, dataset: 'Kept' })).count

test.each([
  ['a dataset', () => data.deleteDataset(path, 'Large')],
  [
    'the objects of a dataset',
    async () => {
      const ref = { path, dataset: 'Large' }
      const all = await data.features(
        ref,
        Array.from({ length: 1000 }, (_, n) => n + 1),
      )
      // All thousand deletions go in one call, each with the whole object as it was before.
      await data.apply(
        path,
        all.map((before) => ({ dataset: 'Large', id: before.id, before, after: null })),
      )
    },
  ],
])('who deletes %s has its room on the device', async (_, remove) => {
  expect(size()).toBeGreaterThan(3 * million)
  await remove()
  await vi.waitFor(() => expect(size()).toBeLessThan(million / 2), soon)
  expect(await stillThere()).toBe(10)
})

test('a file of an earlier version gives its room back once nobody waits for data', async () => {
  await data.closeDatasource(path)
  const old = await StoredDatabase.open(memoryStore(files), path)
  // Without auto-vacuum SQLite keeps freed pages inside the file. Switching to that mode takes
  // effect only through the `VACUUM` that follows.
  old.db.script('PRAGMA auto_vacuum = NONE; VACUUM')
  await old.close()
  await data.openDatasource(path)
  await data.deleteDataset(path, 'Large')
  // Asks for data every half second for about four seconds. The file must still be large
  // afterwards, so the shrinking has to wait for a longer quiet spell than these pauses.
  for (let look = 0; look < 8; look++) {
    await new Promise((later) => setTimeout(later, 500))
    expect(await stillThere()).toBe(10)
  }
  expect(size()).toBeGreaterThan(3 * million)
  await vi.waitFor(() => expect(size()).toBeLessThan(million / 2), soon)
  expect(await stillThere()).toBe(10)
  await data.closeDatasource(path)
  // Neither a journal nor anything else used for the shrinking may stay behind.
  expect([...files.keys()].sort()).toEqual([path, '/Site.pqd'])
})
