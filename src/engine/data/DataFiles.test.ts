/*
 * Runs DataFiles against a store in memory, so that reopening, damage, copying and a full device
 * can be played through without a disk. Before each test a datasource with one point dataset and
 * two objects is made and left open; afterwards it is closed as often as it was opened. Calls go
 * through `data`, while `files`, the map behind the store, lets a test look at the raw bytes or
 * replace them. Tests that spoil stored bytes close the path first, so that the next opening has
 * to read what they left.
 */
import { afterEach, beforeEach, expect, test } from 'vitest'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { wgs84 } from '../geometry/crs'
import type { Position } from '../geometry/types'
import { DataFiles } from './DataFiles'
import { plainField } from './plainField'
import type { DataHandle } from './storage/DataHandle'
import { MemoryHandle } from './storage/MemoryHandle'
import { memoryStore } from './storage/memoryStore'
import { StoredDatabase } from './storage/StoredDatabase'
import type { Feature, FeatureChange, FieldChanges, Value } from './types'

const path = '/Quorvi/Site.pqb'
/**
 * The double quotes belong to the name. As an SQL identifier it has to be written "Wells ""1""",
 * so the tests on this dataset also cover its quoting.
 */
const wells = { path, dataset: 'Wells "1"' }

/**
 * An id of 0 stands for an object that has none yet: the file then gives it the next one, and the
 * call returns it.
 */
const well = (id: number, coordinates: Position, values: Record<string, Value> = {}): Feature => ({
  id,
  geometry: { type: 'Point', coordinates },
  values,
})
/**
 * No state before makes the change an insertion. A feature with an id of its own asks for that
 * very id, which must be free.
 */
const added = (feature: Feature): FeatureChange => ({
  ...{ dataset: wells.dataset, id: feature.id, before: null },
  after: feature,
})
/**
 * No state after makes it a deletion. `added` with the same feature is its undo.
 */
const removed = (feature: Feature): FeatureChange => ({
  ...{ dataset: wells.dataset, id: feature.id, before: feature },
  after: null,
})

/**
 * The unit in which the test of a damaged companion measures how many bytes it overwrites.
 */
const pageOfCompanion = 32768

/**
 * The store works on this same map, so an entry set here is a file that `data` finds, and its keys
 * are the files that exist.
 */
let files: Map<string, DataHandle>
let data: DataFiles

beforeEach(async () => {
  files = new Map()
  data = new DataFiles(memoryStore(files))
  await data.createDatasource(path, 'Label')
  await data.openDatasource(path)
  const fields = [plainField('NAME', FieldType.TEXT), plainField('N', FieldType.INT64)]
  await data.createDataset(path, { name: wells.dataset, type: DatasetType.POINT, crs: wgs84, fields })
  // The apostrophe would end an SQL text if it weren't escaped, and 2^60 lies beyond the integers
  // that a number holds safely (up to 2^53 - 1), so it has to come back as a bigint.
  const values = { NAME: "O'Hara", N: 2n ** 60n }
  // The two objects get the ids 1 and 2 in this order, on which the expectations below rest.
  await data.apply(path, [added(well(0, [8, 50], values)), added(well(0, [9, 51]))])
})

afterEach(async () => {
  // A closing that succeeds gives undefined and the loop goes on; the first one that is refused
  // gives 'closed' and ends it. So it doesn't matter how often a test has opened the path, or
  // whether it closed it itself.
  for (;;) if (await data.closeDatasource(path).catch(() => 'closed')) break
})

test('what is written is there after closing, in one complete file and its companion', async () => {
  await data.closeDatasource(path)
  // The list is exact: a journal or an unfinished file left behind would fail here.
  expect([...files.keys()].sort()).toEqual([path, '/Quorvi/Site.pqd'])
  const { description, datasets } = await data.openDatasource(path)
  expect(description).toBe('Label')
  const bounds = { left: 8, bottom: 50, right: 9, top: 51 }
  const info = { name: wells.dataset, type: DatasetType.POINT, description: '', crs: wgs84, bounds, count: 2 }
  expect(datasets).toEqual([info])
  // Asked for as 2, 1 and expected in that order, not in that of the ids. Fields without a value
  // are there as null instead of being left out.
  expect(await data.features(wells, [2, 1])).toEqual([
    well(2, [9, 51], { NAME: null, N: null }),
    well(1, [8, 50], { NAME: "O'Hara", N: 2n ** 60n }),
  ])
})

test('whoever only looks into a file keeps nobody from writing to it', async () => {
  await data.closeDatasource(path)
  await data.openDatasource(path, true)
  await expect(data.append(wells, [well(0, [8, 50])])).rejects.toMatchObject({ name: 'ReadOnly' })
  // This opening shares the file with the one before and asks for writing. The wider right wins
  // for both, so the same append now goes through.
  await data.openDatasource(path)
  expect(await data.append(wells, [well(0, [8, 50])])).toEqual([3])
})

test('a field changes its name and asks for a value, and objects keep what they have of it', async () => {
  // The objects that are there already take the default. The one appended next names null itself,
  // and still reads 'new' at the end, because the field has come to ask for a value and has a
  // default to fill in.
  await data.addField(wells, { ...plainField('state', FieldType.TEXT), defaultValue: 'new' })
  await data.append(wells, [well(0, [7, 49], { state: null })])
  const change = (name: string, changes: FieldChanges) => data.changeField(wells, name, changes)
  // `n` clashes with the field N, since names are compared without regard to case. The next line
  // fails for another reason: object 2 has no NAME, and the field has no default that could stand
  // in.
  await expect(change('NAME', { name: 'n', caption: '', required: false })).rejects.toThrow('already')
  await expect(change('NAME', { name: 'NAME', caption: '', required: true })).rejects.toThrow('no value')
  await change('NAME', { name: 'Name', caption: 'Owner', required: false })
  await change('state', { name: 'Condition', caption: 'State', required: true })
  await data.closeDatasource(path)
  await data.openDatasource(path)
  // The first field is the key, which DataFiles puts before those of the table.
  expect((await data.fields(wells)).slice(1)).toMatchObject([
    { name: 'Name', caption: 'Owner' },
    { name: 'N' },
    { name: 'Condition', caption: 'State', required: true, defaultValue: 'new' },
  ])
  expect((await data.features(wells, [1, 2, 3])).map(({ values }) => values)).toEqual([
    { Name: "O'Hara", N: 2n ** 60n, Condition: 'new' },
    { Name: null, N: null, Condition: 'new' },
    { Name: null, N: null, Condition: 'new' },
  ])
  // The field is found as `condition` too. Once it no longer asks for a value, the append with
  // null below is taken.
  await change('condition', { name: 'Condition', caption: 'State', required: false })
  await data.append(wells, [well(0, [7, 49], { Condition: null })])
})

test('a deleted object comes back under its id by undo, and its id is never given to another', async () => {
  const second = well(2, [9, 51])
  await data.apply(path, [removed(second)])
  // Only the point at 8, 50 is left, so the bounds shrink to it instead of keeping the reach of
  // the deleted one.
  expect((await data.dataset(wells)).bounds).toEqual({ left: 8, bottom: 50, right: 8, top: 50 })
  // The new object gets 3 although 2 is free at this moment. That keeps 2 open for the undo in the
  // next step.
  expect(await data.apply(path, [added(well(0, [8.5, 50]))])).toEqual([3])
  expect(await data.apply(path, [added(second)])).toEqual([2])
  expect((await data.dataset(wells)).count).toBe(3)
})

// Each row holds what is tried, the name of the error and the attempt. Attempts are functions
// because `data` is only set when beforeEach has run. Several rows put a change that would succeed
// before the one that fails: object 2 is removed before the taken id 1 is tried, so unchanged data
// show that the first step was taken back as well.
test.each<[string, string, () => Promise<unknown>]>([
  [
    'a second dataset of that name',
    'Exists',
    () => data.createDataset(path, { name: 'WELLS "1"', type: 1, crs: wgs84 }),
  ],
  [
    'a name that the format keeps',
    'BadName',
    () => data.createDataset(path, { name: 'gpkg_x', type: 1, crs: wgs84 }),
  ],
  ['a field that exists', 'Exists', () => data.addField(wells, plainField('name', FieldType.TEXT))],
  ['a second datasource at that place', 'Exists', () => data.createDatasource(path)],
  [
    'an object under a taken id',
    'Exists',
    () => data.apply(path, [removed(well(2, [9, 51])), added(well(1, [0, 0]))]),
  ],
  [
    'a deletion of nothing',
    'NotFound',
    () => data.apply(path, [added(well(0, [0, 0])), removed(well(7, [0, 0]))]),
  ],
  [
    'a value of another type',
    'BadValue',
    () => data.append(wells, [well(0, [0, 0]), well(0, [0, 0], { N: 'many' })]),
  ],
  [
    "a new dataset with an object that it can't take",
    'BadValue',
    () => {
      // The dataset could be made and its first object fits; only the second fails. The list of
      // datasets compared afterwards shows that no empty or half-filled `New` stays behind.
      const spec = {
        name: 'New',
        type: DatasetType.POINT,
        crs: wgs84,
        fields: [plainField('N', FieldType.INT64)],
      }
      return data.createDataset(path, spec, [well(0, [0, 0]), well(0, [0, 0], { N: 'many' })])
    },
  ],
  [
    'a shape of another kind',
    'WrongKind',
    () =>
      data.append(wells, [
        {
          geometry: {
            type: 'LineString',
            coordinates: [
              [0, 0],
              [1, 1],
            ],
          },
          values: {},
        },
      ]),
  ],
  [
    'a picture of points',
    'WrongKind',
    () =>
      data.raster(wells, {
        bounds: { left: 0, bottom: 0, right: 1, top: 1 },
        crs: wgs84,
        width: 1,
        height: 1,
      }),
  ],
])('refuses %s and leaves the data as they were', async (_, name, attempt) => {
  // The information on the datasource covers names, counts and bounds of its datasets, the
  // features cover the values, so a change to either would show.
  const before = [await data.datasource(path), await data.features(wells, [1, 2])]
  await expect(attempt()).rejects.toMatchObject({ name })
  expect([await data.datasource(path), await data.features(wells, [1, 2])]).toEqual(before)
})

// Each row turns the whole bytes of the file into what shall lie there instead. The text is 7
// bytes times 2000, thus 14,000 bytes without any structure of a database. The other one keeps its
// first 8000 bytes, so a look at the head of the file alone wouldn't find the damage.
test.each([
  ['text', (_: Uint8Array) => new TextEncoder().encode('NAME,N\n'.repeat(2000))],
  ['a data file with a torn page', (whole: Uint8Array) => whole.fill(7, 8000, 20_000)],
])('refuses to open %s and leaves it as it is', async (_, spoil) => {
  await data.closeDatasource(path)
  const bytes = spoil(contentOf(files.get(path)!))
  const file = new MemoryHandle()
  file.write(bytes, { at: 0 })
  files.set(path, file)
  await expect(data.openDatasource(path)).rejects.toMatchObject({ name: 'Damaged' })
  expect(contentOf(file)).toEqual(bytes)
  // A journal would mean that the opening had begun to write to a file which it then refused.
  expect([...files.keys()]).not.toContain(`${path}-journal`)
})

test('a full device refuses the edit, keeps the data and takes smaller ones', async () => {
  const file = files.get(path)!
  // The handle's own `write` is kept and called with the file as `this`, since the replacement
  // below takes its place on the same object.
  const { write } = file
  let room = 0
  file.write = (bytes, place) => {
    // Only writing beyond the present end takes room. With 0 left, the first such write makes
    // `room` negative, and from then on each write to this file returns 0 bytes written, even one
    // inside it, until the test sets `room` anew.
    if (place.at + bytes.length > file.getSize()) room -= bytes.length
    return room < 0 ? 0 : write.call(file, bytes, place)
  }
  // Enough objects that the file has to grow; a few might fit into the pages it has.
  const many = Array.from({ length: 5000 }, () => well(0, [10, 50]))
  await expect(data.append(wells, many)).rejects.toMatchObject({ name: 'NoRoom' })
  // The refused points lay at 10, so a right edge of 9 shows that the bounds were taken back along
  // with the count.
  expect(await data.dataset(wells)).toMatchObject({ count: 2, bounds: { right: 9 } })
  room = 1e6
  expect(await data.append(wells, [well(0, [10, 50])])).toEqual([3])
})

test('a copy made while the datasource is open is complete, and calls wait for it', async () => {
  // The folder is guarded, not the file: whatever is open below it gets closed, and `wasOpen`
  // tells that there was something.
  const { wasOpen, release } = await data.guard('/Quorvi')
  expect(wasOpen).toBe(true)
  // Whoever hands such a file out needs no copy of it.
  const other = await data.guard('/walk.kml')
  expect(other.wasOpen).toBe(false)
  await other.release()
  // Not awaited here on purpose: the append waits for the guard, and `release` comes further down,
  // so awaiting it now would never end.
  const waiting = data.append(wells, [well(0, [10, 50])])
  const copy = new MemoryHandle()
  copy.write(contentOf(files.get(path)!), { at: 0 })
  files.set('/Other.pqb', copy)
  await release()
  expect(await waiting).toEqual([3])
  // The copy was taken before the waiting append got its turn, so it holds two objects while the
  // source has three by now.
  expect((await data.openDatasource('/Other.pqb')).datasets[0]!.count).toBe(2)
})

test('a datasource opened twice stays open until it is closed twice', async () => {
  // The second opening, after the one in beforeEach. The first closing below therefore only counts
  // down, and deleting is still refused.
  await data.openDatasource(path)
  await data.closeDatasource(path)
  expect((await data.datasource(path)).datasets).toHaveLength(1)
  await expect(data.deleteDatasource(path)).rejects.toMatchObject({ name: 'ReadOnly' })
  await data.closeDatasource(path)
  await expect(data.datasource(path)).rejects.toMatchObject({ name: 'NotFound' })
  await data.renameDatasource(path, '/Quorvi/New.pqb')
  // The companion has moved along with its file, and nothing is left under the old names.
  expect([...files.keys()].sort()).toEqual(['/Quorvi/New.pqb', '/Quorvi/New.pqd'])
  await data.deleteDatasource('/Quorvi/New.pqb')
  expect(files.size).toBe(0)
})

/**
 * Gives the bytes in an array of their own, so what is written to the handle later doesn't change
 * what was read.
 */
function contentOf(file: DataHandle): Uint8Array {
  const bytes = new Uint8Array(file.getSize())
  file.read(bytes, { at: 0 })
  return bytes
}

// Each function tells how many bytes at the end of the companion are overwritten. With a companion
// of ten pages the first row spoils the last eight, the second only the very last one, so that
// opening succeeds and the damage is met later, during a search.
test.each([
  ['the file is opened', (size: number) => size - 2 * pageOfCompanion],
  ['objects are looked for', () => pageOfCompanion],
])('a companion whose damage shows when %s is made anew', async (_, damage) => {
  // The points run from 0 to 4.999 in x and from 0 to 49 in y. The query reaches to x = 2, so it
  // covers the points 0 to 2000 and leaves the others out.
  const many = Array.from({ length: 5000 }, (_, i) => well(0, [i / 1000, i % 50]))
  await data.append(wells, many)
  const query = { bounds: { left: 0, right: 2, bottom: 0, top: 60 }, crs: wgs84, pixel: 0 }
  // Taken while the companion is still whole, as the measure for the same query after the damage.
  const { ids } = await data.view(wells, query)
  await data.closeDatasource(path)
  const companion = files.get('/Quorvi/Site.pqd')!
  const size = damage(companion.getSize())
  companion.write(new Uint8Array(size).fill(7), { at: companion.getSize() - size })
  await data.openDatasource(path)
  expect((await data.view(wells, query)).ids).toHaveLength(ids.length)
})

test('datasets are copied into another datasource, under a name that is free there', async () => {
  const other = '/Quorvi/Other.pqb'
  await data.createDatasource(other)
  await data.openDatasource(other)
  // The same dataset twice: the first copy takes the name in the target, so the second has to get
  // another. That one is picked out below.
  const names = [wells.dataset, wells.dataset]
  const [, copy] = await data.copyDatasets(path, names, other)
  expect(copy).not.toBe(wells.dataset)
  expect(await data.features({ path: other, dataset: copy! }, [1, 2])).toEqual(
    await data.features(wells, [1, 2]),
  )
  await data.closeDatasource(other)
})

test('a grid of doubles keeps every digit in another datasource, until other cells come or it is deleted', async () => {
  const other = '/Quorvi/Other.pqb'
  await data.createDatasource(other)
  await data.openDatasource(other)
  const window = { column: 0, row: 0, width: 6, height: 1 }
  const bounds = { left: 0, bottom: 0, right: 6, top: 1 }
  const spec = { name: 'Depths', type: DatasetType.GRID, crs: wgs84, bounds, width: 6, height: 1, bands: 2 }
  // Too large, too small and too near to the mark of empty cells for 32 bits.
  const cells = Float64Array.of(4_123_456.789012, 0.1, Number.NaN, 1e300, 1e-50, -9999.0000001)
  await data.createRaster(path, spec)
  // The first band is plain; the cells that need 64 bits go into the second, which is the one
  // `read` returns.
  await data.writeRaster({ path, dataset: 'Depths' }, window, [new Float64Array(6).fill(0.5), cells])
  const named = (name: string) => data.copyDatasets(path, ['Depths'], other, name)
  expect(await named('深さ')).toEqual(['深さ'])
  await expect(named('gpkg_Depths')).rejects.toMatchObject({ name: 'BadName' })
  const copy = { path: other, dataset: '深さ' }
  const read = async () => (await data.raster(copy, { bounds, crs: wgs84, width: 6, height: 1 })).bands[1]!
  // Spread into plain arrays, because toEqual also compares the types of arrays. It takes NaN as
  // equal to NaN, so the empty cell is compared as well.
  expect([...(await read())]).toEqual([...cells])

  // Rounded to 32 bits: 0.1 becomes about 0.100000001. Were the old digits still used for these
  // two cells, the next reading would show them instead.
  const short = Float32Array.from(cells.subarray(0, 2))
  await data.writeRaster(copy, { ...window, width: 2 }, [short, short])
  expect([...(await read())]).toEqual([...short, ...cells.subarray(2)])
  await data.deleteDataset(other, '深さ')
  await data.closeDatasource(other)
  // Opened below DataFiles, which has closed the file by now, to look at a table that the service
  // doesn't show.
  const stored = await StoredDatabase.open(memoryStore(files), other)
  expect(stored.db.value('SELECT count(*) FROM gpkgext_quorvi_digits')).toBe(0)
  await stored.close()
})

test('a copied shape keeps its height and names its system by the number that this has in the new file', async () => {
  const other = '/Quorvi/Other.pqb'
  await data.createDatasource(other)
  await data.openDatasource(other)
  const own = (name: string, ellipsoid: string) => ({ name, definition: `+proj=longlat +ellps=${ellipsoid}` })
  // Puts a system of its own into the target first, so that the number of `Local` there has to be
  // found anew and can't just be carried over from the source.
  await data.createDataset(other, { name: 'First', type: DatasetType.POINT, crs: own('Old', 'bessel') })
  const local = { name: 'Local', type: DatasetType.POINT, crs: own('Local', 'krass') }
  await data.createDataset(path, local, [
    { geometry: { type: 'Point', coordinates: [8, 50, 113] }, values: {} },
  ])
  await data.copyDatasets(path, [local.name], other)
  await data.closeDatasource(other)

  const stored = await StoredDatabase.open(memoryStore(files), other)
  // The two tables are joined without a condition. That gives one row, since the WHERE leaves one
  // entry of gpkg_geometry_columns and `Local` holds one object.
  const [[number, z, shape]] = stored.db.rows(
    "SELECT srs_id, z, ovGeometry FROM gpkg_geometry_columns, Local WHERE table_name = 'Local'",
  ) as [[number, number, Uint8Array]]
  expect(z).toBeGreaterThan(0)
  // In the header of a GeoPackage geometry the number of the system follows four bytes of magic,
  // version and flags. `slice` makes a copy whose buffer begins with the shape, as the array may
  // be a view into a larger one.
  expect(new DataView(shape.slice().buffer).getInt32(4, true)).toBe(number)
  expect(number).not.toBe(900001)
  await stored.close()
})

test("a damaged shape in another program's dataset keeps nobody from the rest of the file", async () => {
  await data.closeDatasource(path)
  const stored = await StoredDatabase.open(memoryStore(files), path)
  // Without stored bounds the opening has to work them out from the shapes, and so meets the
  // damaged one.
  stored.db.run('UPDATE gpkg_contents SET min_x = NULL, min_y = NULL, max_x = NULL, max_y = NULL')
  // A single byte is too short for the header of a geometry. It hits object 1, so the bounds
  // expected below are those of object 2 alone.
  stored.db.run(`UPDATE "Wells ""1""" SET ovGeometry = x'00' WHERE NAME = 'O''Hara'`)
  await stored.close()
  const { datasets } = await data.openDatasource(path)
  expect(datasets[0]?.bounds).toEqual({ left: 9, right: 9, bottom: 51, top: 51 })
})

test('a dataset gets another name with all that it holds; a taken one is refused', async () => {
  const other = { path, dataset: 'Springs' }
  await data.createDataset(path, { name: 'Pumps', type: DatasetType.POINT, crs: wgs84 })
  const before = await data.features(wells, [1, 2])
  await expect(data.renameDataset(wells, 'pumps')).rejects.toMatchObject({ name: 'Exists' })
  // First to another name, then to one that differs in case only. The second must not be refused
  // because the dataset itself has that name.
  await data.renameDataset(wells, 'springs')
  await data.renameDataset({ path, dataset: 'springs' }, 'Springs')
  await data.closeDatasource(path)
  const { datasets } = await data.openDatasource(path)
  expect(datasets.map(({ name, count }) => [name, count])).toEqual([
    ['Springs', 2],
    ['Pumps', 0],
  ])
  expect(await data.features(other, [1, 2])).toEqual(before)
  expect((await data.fields(other)).map(({ type }) => type)).toContain(FieldType.INT64)
  // Covers the point at 8, 50 but not the one at 9, 51. Finding exactly one shows that the search
  // by place still works under the new name.
  const around = { left: 7, bottom: 49, right: 8.5, top: 52 }
  expect(await data.featuresIn(other, around, wgs84, 9)).toHaveLength(1)
})

test('datasets are taken in with the fields that have a place there, all or none', async () => {
  const elsewhere = '/Quorvi/Other.pqb'
  await data.createDatasource(elsewhere)
  await data.openDatasource(elsewhere)
  // `n` is a text here, while N in the target is an INT64. The names match, but 'many' has no
  // place there, so N is null in the object taken in.
  const fields = [plainField('title', FieldType.TEXT), plainField('n', FieldType.TEXT)]
  const spec = { name: 'Springs', type: DatasetType.POINT, crs: wgs84, fields }
  const spring = { geometry: well(0, [7, 49]).geometry, values: { title: 'Cold', n: 'many' } }
  await data.createDataset(elsewhere, spec, [spring])
  const springs = { path: elsewhere, dataset: 'Springs' }
  // The first source would fit and the second doesn't exist. The count of 2 after it shows that
  // nothing was taken from the first either.
  await expect(data.appendDatasets(wells, [springs, { ...springs, dataset: 'Gone' }])).rejects.toThrow('Gone')
  expect(await data.dataset(wells)).toMatchObject({ count: 2 })
  // `fields` goes from the name in the target to the one in the source: `title` arrives as a new
  // field `Label`, which is null or absent for no object taken from here.
  await data.appendDatasets(wells, [{ ...springs, fields: { Label: 'title' } }])
  expect(await data.dataset(wells)).toMatchObject({ count: 3, bounds: { left: 7, bottom: 49 } })
  expect(await data.features(wells, [3])).toEqual([well(3, [7, 49], { NAME: null, N: null, Label: 'Cold' })])

  const names = { path: elsewhere, dataset: 'Names' }
  const ford = { geometry: spring.geometry, text: 'Ford', values: {} }
  await data.createDataset(elsewhere, { name: 'Names', type: DatasetType.TEXT, crs: wgs84 }, [ford])
  // Source and target are the same dataset. It must take what it held at the start, once: one
  // object becomes two.
  await data.appendDatasets(names, [names])
  expect((await data.features(names, [1, 2])).map(({ text }) => text)).toEqual(['Ford', 'Ford'])
  await data.closeDatasource(elsewhere)
})

test('a locked dataset takes no change, also after its file was copied, until it is free again', async () => {
  await data.createDataset(path, { name: 'Paths', type: DatasetType.LINE, crs: wgs84 })
  await data.setReadOnly(wells, true)
  // Closes the file and opens it again, which makes a new DataFile. The lock has to be carried
  // over to it.
  const { release } = await data.guard(path)
  await release()
  // Run twice, first refused one by one, then carried out in this order. The deletion therefore
  // stands last, and `wells` still finds the dataset after the renaming, which changes only the
  // case.
  const changes = [
    () => data.apply(path, [added(well(0, [1, 1]))]),
    () => data.setValues(wells, 1, { N: 5n }),
    () => data.removeField(wells, 'N'),
    // Its lock goes by its name.
    () => data.renameDataset(wells, wells.dataset.toUpperCase()),
    () => data.deleteDataset(path, wells.dataset),
  ]
  for (const change of changes) await expect(change()).rejects.toMatchObject({ name: 'ReadOnly' })
  expect(await data.dataset(wells)).toMatchObject({ count: 2, readOnly: true })
  // The lock holds for one dataset; its neighbour in the same file still takes objects, here one
  // without a shape.
  await data.append({ path, dataset: 'Paths' }, [{ geometry: null, values: {} }])
  await data.setReadOnly(wells, false)
  for (const change of changes) await change()
})
