/** Whatever moment the device dies at, the data are those before or after an edit, never something between. */
import { expect, test } from 'vitest'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { wgs84 } from '../geometry/crs'
import { DataFile } from './DataFile'
import { DataFiles } from './DataFiles'
import { plainField } from './plainField'
import type { DataHandle } from './storage/DataHandle'
import { MemoryHandle } from './storage/MemoryHandle'
import { memoryStore } from './storage/memoryStore'
import { StoredDatabase } from './storage/StoredDatabase'
import type { FeatureChange } from './types'

const path = '/Quorvi/Site.pqb'
const wells = { path, dataset: 'Wells' }
const count = 120

/** Files that take so many more writes; the last one is torn in the middle, later ones never arrive. */
function dyingFiles(files: Map<string, DataHandle>, writes: number) {
  // The store and its handles draw on this one object, so writes are counted across files in the
  // order in which they come. Truncating and moving cost one as well; reading and flushing cost
  // nothing.
  const power = { left: writes }
  const dying = new Map<string, DataHandle>()
  for (const [name, file] of files) {
    const copy = new MemoryHandle()
    const bytes = new Uint8Array(file.getSize())
    file.read(bytes, { at: 0 })
    copy.write(bytes, { at: 0 })
    dying.set(name, dyingHandle(copy, power))
  }
  const store = memoryStore(dying)
  const { open, remove, move } = store
  // A file made on the way, such as a journal, gets its dying handle before the store opens the
  // name. Otherwise its writes would cost nothing and outlive the power.
  store.open = async (name) => {
    if (!dying.has(name)) dying.set(name, dyingHandle(new MemoryHandle(), power))
    return open(name)
  }
  store.remove = async (name) => {
    if (power.left > 0) await remove(name)
  }
  // Unlike a write, a move is never torn: with 1 left it happens wholly and leaves 0. Further
  // calls count below 0, which still means no power.
  store.move = async (from, to) => {
    if (power.left-- > 0) await move(from, to)
  }
  return { store, dying, power }
}

function dyingHandle(file: MemoryHandle, power: { left: number }): DataHandle {
  return {
    getSize: () => file.getSize(),
    read: (into, place) => file.read(into, place),
    write(bytes, place) {
      // With 2 left all bytes arrive and 1 remains; with 1 left it falls to 0 and just the first
      // half arrives; with 0 nothing does. The full length is answered in any case, so the caller
      // doesn't learn of the loss.
      if (power.left > 0) file.write(--power.left > 0 ? bytes : bytes.subarray(0, bytes.length / 2), place)
      return bytes.length
    },
    truncate(size) {
      if (power.left-- > 0) file.truncate(size)
    },
    flush: () => {},
    close: () => {},
  }
}

/** Moves every well by one, and adds thirty. */
const edit: FeatureChange[] = Array.from({ length: count + 30 }, (_, i) => {
  // The 150 points run from x = 8 to 8 + 149 = 157 at y = 1, while the old ones lie at y = 0. By
  // this the bounds and the view tell the two states apart.
  const geometry = { type: 'Point' as const, coordinates: [8 + i, 1] }
  const after = { id: 0, geometry, values: { DEPTH: 2, NOTE: 'x'.repeat(300) } }
  const isNew = i >= count
  return { dataset: 'Wells', id: isNew ? 0 : i + 1, before: isNew ? null : after, after }
})

test('an edit cut off at any of its writes is there wholly or not at all', async () => {
  const files = new Map<string, DataHandle>()
  const first = new DataFiles(memoryStore(files))
  await first.createDatasource(path)
  await first.openDatasource(path)
  const fields = [plainField('DEPTH', FieldType.INT16), plainField('NOTE', FieldType.TEXT)]
  await first.createDataset(path, { name: 'Wells', type: DatasetType.POINT, crs: wgs84, fields })
  const old = {
    geometry: { type: 'Point' as const, coordinates: [8, 0] },
    values: { DEPTH: 1, NOTE: 'y'.repeat(300) },
  }
  await first.append(wells, Array(count).fill(old))
  await first.closeDatasource(path)

  const outcomes = new Set<string>()
  // One more write is granted each time. The first run that ends with power to spare has done the
  // whole edit, and the loop stops once that is checked.
  for (let writes = 1, isDone = false; !isDone; writes++) {
    const { store, dying, power } = dyingFiles(files, writes)
    const data = new DataFiles(store)
    // These calls may fail as the device dies, which is no failure of the test: what counts is
    // what is found afterwards.
    await data.openDatasource(path).catch(() => {})
    await data.apply(path, edit).catch(() => {})
    isDone = power.left > 0
    // The same handles are opened again below, as after a restart. Whatever is written to repair
    // the file must arrive now, and infinity stays infinity however often it is counted down.
    power.left = Number.POSITIVE_INFINITY

    const next = new DataFiles(memoryStore(dying))
    const { datasets } = await next.openDatasource(path)
    const { rows, total } = await next.records(wells, { page: 0, size: 1000 })
    const depths = new Set(rows.map(([, depth]) => depth))
    // Taken at y = 1 alone, the view finds none of the old wells but all 150 of the edited ones,
    // so what is found by place must agree with the records.
    const shown = await next.view(wells, {
      bounds: { left: 0, right: 180, bottom: 1, top: 1 },
      crs: wgs84,
      pixel: 1,
    })
    outcomes.add(
      JSON.stringify([total, datasets[0]!.count, datasets[0]!.bounds, [...depths], shown.ids.length]),
    )
    await next.closeDatasource(path)
    expect([...dying.keys()].filter((name) => name.endsWith('-journal'))).toEqual([])
  }
  // A set keeps the order in which values first came: the earliest cut must leave the old state,
  // and any mixture of the two would add a third entry.
  expect([...outcomes]).toEqual([
    JSON.stringify([count, count, { left: 8, bottom: 0, right: 8, top: 0 }, [1], 0]),
    JSON.stringify([count + 30, count + 30, { left: 8, bottom: 1, right: 157, top: 1 }, [2], count + 30]),
  ])
}, 30_000)

test('a new datasource that is cut off at any of its writes is there wholly or not at all', async () => {
  for (let writes = 1, isDone = false; !isDone; writes++) {
    const { store, dying, power } = dyingFiles(new Map(), writes)
    const { open } = store
    // The companion may always be missing.
    store.open = async (name) => (name.endsWith('.pqd') ? Promise.reject(new Error()) : open(name))
    await new DataFiles(store).createDatasource(path).catch(() => {})
    isDone = power.left > 0
    const next = new DataFiles(memoryStore(dying))
    // Where the file exists it must open, with no datasets in it; where it doesn't, the name must
    // still be free for a new one.
    if (dying.has(path)) expect((await next.openDatasource(path)).datasets).toEqual([])
    else await next.createDatasource(path)
  }
})

test('a file that is written anew without deleted data is whole, whenever that is cut off', async () => {
  const files = new Map<string, DataHandle>()
  const first = new DataFiles(memoryStore(files))
  await first.createDatasource(path)
  await first.openDatasource(path)
  const note = {
    geometry: { type: 'Point' as const, coordinates: [8, 0] },
    values: { NOTE: 'y'.repeat(3000) },
  }
  // Old holds ten times the notes of Wells, about 600,000 characters against 60,000, so well under
  // half of the file is left without it.
  for (const [name, size] of [
    ['Wells', 20],
    ['Old', 200],
  ] as const) {
    const fields = [plainField('NOTE', FieldType.TEXT)]
    await first.createDataset(
      path,
      { name, type: DatasetType.POINT, crs: wgs84, fields },
      Array(size).fill(note),
    )
  }
  await first.closeDatasource(path)
  // As earlier versions made them.
  const old = await StoredDatabase.open(memoryStore(files), path)
  // SQLite turns `auto_vacuum` off only with the VACUUM that follows. After that the dropped table
  // leaves its pages free within the file, which keeps its size until it is written anew.
  old.db.script('PRAGMA auto_vacuum = NONE; VACUUM; DROP TABLE Old')
  old.db.run("DELETE FROM gpkg_contents WHERE table_name = 'Old'")
  await old.close()

  const sizes = new Set<number>()
  for (let writes = 1, isDone = false; !isDone; writes++) {
    const { store, dying, power } = dyingFiles(files, writes)
    await DataFile.compact(store, path).catch(() => {})
    isDone = power.left > 0
    power.left = Number.POSITIVE_INFINITY
    // Noted before the file is opened again, this is the size that the cut left: the old one or
    // the compact one, and no third.
    sizes.add(dying.get(path)!.getSize())
    const next = new DataFiles(memoryStore(dying))
    await next.openDatasource(path)
    expect((await next.records(wells, { page: 0, size: 1000 })).total).toBe(20)
    await next.closeDatasource(path)
  }
  const [before, after] = sizes
  expect(sizes.size).toBe(2)
  expect(after).toBeLessThan(before! / 2)
}, 30_000)

test('a journal whose file has gone makes no file, and harms none that takes its place', async () => {
  const files = new Map<string, DataHandle>()
  const data = new DataFiles(memoryStore(files))
  const journal = new MemoryHandle()
  journal.write(new Uint8Array(2000).fill(1), { at: 0 })
  files.set(`${path}-journal`, journal)
  await (await data.guard('/Quorvi')).release()
  expect([...files.keys()]).toEqual([])
})

test('an opening that fails leaves the journal, which alone can complete the file', async () => {
  const files = new Map<string, DataHandle>()
  const data = new DataFiles(memoryStore(files))
  await data.createDatasource(path)
  const journal = new MemoryHandle()
  const rest = new Uint8Array(2000).fill(1)
  journal.write(rest, { at: 0 })
  files.set(`${path}-journal`, journal)
  // The journal keeps its bytes but can't be read, so the opening must fail and leave all 2000 of
  // them for a later try.
  journal.read = () => {
    throw new Error('The device gives nothing')
  }
  await expect(data.openDatasource(path)).rejects.toThrow()
  expect(files.get(`${path}-journal`)?.getSize()).toBe(rest.length)
})
