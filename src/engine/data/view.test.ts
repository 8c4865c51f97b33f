/** What maps and fingers are shown must be what looking at every single object would find. */
import { beforeAll, expect, test, vi } from 'vitest'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { transformer, webMercator, wgs84 } from '../geometry/crs'
import type { Bounds, Position } from '../geometry/types'
import { DataFiles } from './DataFiles'
import { plainField } from './plainField'
import { MemoryHandle } from './storage/MemoryHandle'
import { memoryStore } from './storage/memoryStore'
import { StoredDatabase } from './storage/StoredDatabase'
import type { DatasetRef, Feature, ViewBlock } from './types'

const path = '/Quorvi/Site.pqb'
const points: DatasetRef = { path, dataset: 'Points' }
const regions: DatasetRef = { path, dataset: 'Regions' }
/**
 * A multiple of 100, so that KIND, which is the id modulo 100, takes each value from 0 to 99
 * exactly 700 times.
 */
const count = 70_000

/**
 * A fixed start makes the places the same in each run. The product stays below 2 ** 53 and so is
 * exact, and the seed never becomes 0, because the modulus is a prime.
 */
let seed = 7
const random = () => {
  seed = (seed * 16807) % 2147483647
  return seed / 2147483647
}

/**
 * Lives outside DataFiles, so that a second DataFiles over the same store sees what the first one
 * wrote, as after a restart.
 */
const store = memoryStore()
let data: DataFiles
/** The objects as they are, by id. */
const places = new Map<number, Position>()

/**
 * KIND follows from the id, so a test can tell the value of an object from its id alone.
 */
const point = (id: number, coordinates: Position): Feature => ({
  id,
  geometry: { type: 'Point', coordinates },
  values: { KIND: id % 100 },
})

// Runs once for all tests, and the first test changes the points. Whoever changes them must change
// `places` too, or the later comparisons fail.
beforeAll(async () => {
  data = new DataFiles(store)
  await data.createDatasource(path)
  await data.openDatasource(path)
  const fields = [plainField('KIND', FieldType.INT16)]
  await data.createDataset(path, { name: 'Points', type: DatasetType.POINT, crs: wgs84, fields })
  // The third power crowds the points in the west: half of them lie below 8.125. From south to
  // north they are spread evenly, between 50 and 50.7.
  const features = Array.from({ length: count }, (_, i) =>
    point(i + 1, [8 + random() ** 3, 50 + 0.7 * random()]),
  )
  // The ids come back in the order of the features, which ties each id to its place.
  const ids = await data.append(points, features)
  ids.forEach((id, i) => {
    places.set(id, features[i]!.geometry!.coordinates as Position)
  })
  await data.createDataset(path, { name: 'Regions', type: DatasetType.REGION, crs: wgs84 })
  // Row by row from the south-west: index 401 is column 1 of row 2. Later tests work back from an
  // id to its square as id - 1, so this order must stay.
  await data.append(
    regions,
    Array.from({ length: 200 ** 2 }, (_, i) => square(i % 200, Math.floor(i / 200))),
  )
})

/** Squares side by side with forty positions each, and one large one behind them all. */
function square(column: number, row: number): Omit<Feature, 'id'> {
  // The squares stand 0.005 apart and are 0.0045 wide, which leaves a gap of 0.0005 between
  // neighbours. The first one is 0.9 wide and lies behind most of the others.
  const side = column + row === 0 ? 0.9 : 0.0045
  // Ten steps along each of the four sides: i = 13 is side 1 at 0.3, the position [1, 0.3]. The
  // last, i = 40, comes back to side 0 at 0 and closes the ring.
  const ring = Array.from({ length: 41 }, (_, i): Position => {
    const way = (i % 10) / 10
    const corners = [
      [way, 0],
      [1, way],
      [1 - way, 1],
      [0, 1 - way],
    ]
    const [x, y] = corners[Math.floor(i / 10) % 4]!
    return [8 + column * 0.005 + x! * side, 50 + row * 0.005 + y! * side]
  })
  return { geometry: { type: 'Polygon', coordinates: [ring] }, values: {} }
}

/**
 * Objects right on the border count as inside.
 */
const inside = ({ left, bottom, right, top }: Bounds) =>
  [...places].filter(([, [x, y]]) => x! >= left && x! <= right && y! >= bottom && y! <= top).map(([id]) => id)
/**
 * Without the comparison, numbers would be sorted as text, with 10 before 9.
 */
const sorted = (ids: Iterable<number>) => [...ids].sort((a, b) => a - b)
const zoomed: Bounds = { left: 8.1, right: 8.13, bottom: 50.3, top: 50.4 }
const whole: Bounds = { left: 8, right: 9, bottom: 50, top: 51 }
/**
 * A map 500 pixels wide: a pixel is 0.002 degrees for `whole` and 0.00006 for `zoomed`.
 */
const view = (bounds: Bounds, filter?: string): Promise<ViewBlock> =>
  data.view(points, { bounds, crs: wgs84, pixel: (bounds.right - bounds.left) / 500, filter })

test('a near view and a search by place find exactly the objects there, also after changes and a restart', async () => {
  const check = async () => {
    expect(sorted((await view(zoomed)).ids)).toEqual(sorted(inside(zoomed)))
    const found = await data.featuresIn(points, zoomed, wgs84, 10_000)
    // A search gives the highest id first, hence the reversal. The limit of 10,000 is far above
    // the roughly 400 points expected here, so it cuts nothing off.
    expect(found.map(({ id }) => id)).toEqual(sorted(inside(zoomed)).reverse())
  }
  await check()
  const [moved, gone] = inside(zoomed) as [number, number]
  // One change of each kind: a point leaves the area, one is deleted, and one comes in. The new
  // one has no `before`, and its real id is taken from the result.
  const [added] = await data.apply(path, [
    {
      dataset: 'Points',
      id: moved,
      before: point(moved, places.get(moved)!),
      after: point(moved, [8.9, 50.9]),
    },
    { dataset: 'Points', id: gone, before: point(gone, places.get(gone)!), after: null },
    { dataset: 'Points', id: 0, before: null, after: point(0, [8.11, 50.35]) },
  ])
  // Must follow the changes and come before the next check, which compares with this map.
  places.set(moved, [8.9, 50.9]).set(added!, [8.11, 50.35]).delete(gone)
  await check()
  // Closed before the store is opened anew, so that the last check depends on what was stored and
  // not on what the old DataFiles remembered.
  await data.closeDatasource(path)
  data = new DataFiles(store)
  await data.openDatasource(path)
  await check()
})

test('a far view leaves out only what would fall on another object', async () => {
  const { ids, thinned, coordinates } = await view(whole)
  expect([thinned, ids.length < count]).toEqual([true, true])
  // Coordinates lie flat, x and y in turn, so point i has its own at 2 * i and 2 * i + 1.
  const shown = new Set(Array.from(ids, (_, i) => cellOf([coordinates[i * 2]!, coordinates[i * 2 + 1]!])))
  // A point may be missing if one is shown in its own cell or in one of the eight around it. For x
  // = 8.11 the cell is 506, so 505 to 507 will do. That bounds the distance to less than sixteen
  // pixels along either axis.
  for (const place of places.values()) {
    const near = [-1, 0, 1].flatMap((dx) =>
      [-1, 0, 1].map((dy) => cellOf([place[0]! + dx * 0.016, place[1]! + dy * 0.016])),
    )
    expect(near.some((cell) => shown.has(cell))).toBe(true)
  }
  // They lie as densely in the south as in the north, and so they are shown.
  const rows = [0, 0, 0, 0, 0, 0, 0]
  // Seven bands of a tenth of a degree: 50.35 falls into band 3. The point moved to 50.9 would be
  // in band 9, which does not exist and would turn the comparison into NaN, so it is put into the
  // last one.
  for (let i = 0; i < ids.length; i++) rows[Math.min(6, Math.floor((coordinates[i * 2 + 1]! - 50) * 10))]!++
  expect(Math.max(...rows) / Math.min(...rows)).toBeLessThan(1.05)
})
/** Squares of eight pixels in the far view. */
const cellOf = ([x, y]: Position) => `${Math.floor(x! / 0.016)} ${Math.floor(y! / 0.016)}`

test('points are counted one by one, each in its cell', async () => {
  const query = { bounds: whole, crs: wgs84, width: 4, height: 2 }
  const expected = new Float32Array(8)
  // Cells run from the top left, row by row. [8.9, 50.9] is in row 0, column 3, so cell 3; [8.11,
  // 50.35] is in row 1, column 0, so cell 4.
  for (const [x, y] of places.values()) expected[Math.floor((51 - y!) * 2) * 4 + Math.floor((x! - 8) * 4)]!++
  expect(await data.countPoints(points, query)).toEqual(expected)
  const some = await data.countPoints(points, { ...query, filter: 'KIND = 42' })
  expect(some.reduce((sum, value) => sum + value)).toBe(count / 100)
  await expect(data.countPoints(regions, query)).rejects.toThrow('no points')
})

// The small squares are less than half a pixel wide here, and would be the first to be left out if
// anything were.
test('with their boxes all objects come, however far away they are', async () => {
  const { ids, boxes } = await data.view(regions, {
    bounds: whole,
    crs: wgs84,
    pixel: 0.01,
    thinning: 'none',
  })
  expect(ids).toHaveLength(200 ** 2)
  // Four numbers an object: left, bottom, right, top. The last square is in column and row 199, so
  // it starts at 8 + 199 * 0.005 = 8.995 and ends 0.0045 farther. Rounding to four digits hides
  // the error of the sums.
  expect([...boxes!.subarray(-4)].map((value) => value.toFixed(4))).toEqual([
    ...['8.9950', '50.9950', '8.9995', '50.9995'],
  ])
})

test('where the foremost are wanted, each square is spoken for by its greatest value', async () => {
  const { ids, values, thinned } = await data.view(points, {
    ...{ bounds: whole, crs: wgs84, pixel: 1 / 512, fields: ['KIND'], thinning: 'foremost' },
  })
  // A square is 1 / 64 of a degree, which is eight pixels of 1 / 512. [8.11, 50.35] gives
  // "519,3222".
  const squareOf = (id: number) =>
    places
      .get(id)!
      .map((value) => Math.floor(value * 64))
      .join()
  const greatest = new Map<string, number>()
  for (const id of places.keys())
    greatest.set(squareOf(id), Math.max(greatest.get(squareOf(id)) ?? 0, id % 100))
  // As many objects as there are squares with something in them: none is left empty and none has
  // two.
  expect([ids.length, thinned]).toEqual([greatest.size, true])
  const wrong = [...ids].filter((id, i) => values.KIND!.numbers[i] !== greatest.get(squareOf(id)))
  expect(wrong).toEqual([])
})

// If thinning came first, points with KIND 42 could be dropped in favour of neighbours that the
// condition then removes, and fewer than 700 would be left.
test('a condition thins out only among the objects that meet it', async () => {
  const { ids, values } = await data.view(points, {
    ...{ bounds: whole, crs: wgs84, pixel: 0.002, fields: ['KIND'] },
    filter: 'KIND = 42',
  })
  expect(ids.length).toBe(count / 100)
  expect(new Set(values.KIND!.numbers)).toEqual(new Set([42]))
})

test('positions arrive in the system of the map, off by less than half a pixel', async () => {
  const way = transformer(wgs84, webMercator)!
  const [left, bottom] = way([8, 50]) as [number, number]
  const [right, top] = way([9, 51]) as [number, number]
  const pixel = (right - left) / 1000
  // Bounds and pixel are in metres of the map, while the data are stored in degrees, so the places
  // are taken through the same transformer before they are compared.
  const block = await data.view(points, { bounds: { left, bottom, right, top }, crs: webMercator, pixel })
  const off = Array.from(block.ids, (id, i) => {
    const [x, y] = way(places.get(id)!) as [number, number]
    return Math.max(Math.abs(block.coordinates[i * 2]! - x), Math.abs(block.coordinates[i * 2 + 1]! - y))
  })
  expect(Math.max(...off)).toBeLessThan(pixel / 2)
})

test.each([
  ['far', 1 / 500],
  ['nearer', 1 / 4000],
])('regions seen from %s keep their place and size within a few pixels', async (_, pixel) => {
  // 900 pixels each way from inside the large square: up to 10 degrees east from far, up to 8.425
  // from nearer.
  const bounds = { left: 8.2, right: 8.2 + 900 * pixel, bottom: 50.2, top: 50.2 + 900 * pixel }
  const block = await data.view(regions, { bounds, crs: wgs84, pixel })
  // The large square has the lowest id and comes first, so it is painted behind the rest.
  expect(block.ids[0]).toBe(1)
  for (let i = 0; i < block.ids.length; i++) {
    // Two steps lead to the positions: `objects` gives the first part of an object, `parts` the
    // first position of a part. The entry after the last one marks the end, so i + 1 always
    // exists.
    const [start, end] = [block.parts[block.objects[i]!]!, block.parts[block.objects[i + 1]!]!]
    const xs = Array.from(block.coordinates.subarray(start * 2, end * 2)).filter((_, n) => n % 2 === 0)
    // Back from the id to the square: id 402 is place 401, in column 1, with its left side at
    // 8.005.
    const place = block.ids[i]! - 1
    const side = place === 0 ? 0.9 : 0.0045
    const left = 8 + (place % 200) * 0.005
    expect(Math.abs(Math.min(...xs) - left)).toBeLessThan(4 * pixel)
    expect(Math.abs(Math.max(...xs) - left - side)).toBeLessThan(4 * pixel)
  }
})

test('from far every single house is told of where it stands, also after a condition, a change and a restart', async () => {
  const houses: DatasetRef = { path: '/Quorvi/Town.pqb', dataset: 'Houses' }
  const house = (n: number): Feature => {
    // 160 houses in a row, 0.006 apart and 0.0046 wide. That is less than a pixel of 0.005, so
    // none could be drawn with its real outline.
    const [x, y] = [8 + 0.006 * (n % 160), 50 + 0.006 * Math.floor(n / 160)]
    const ring = [
      [x, y],
      [x + 0.0046, y],
      [x + 0.0046, y + 0.0046],
      [x, y + 0.0046],
      [x, y],
    ]
    return { id: n + 1, geometry: { type: 'Polygon', coordinates: [ring] }, values: {} }
  }
  await data.createDatasource(houses.path)
  await data.openDatasource(houses.path)
  await data.createDataset(houses.path, { name: 'Houses', type: DatasetType.REGION, crs: wgs84 })
  await data.append(
    houses,
    Array.from({ length: 25_600 }, (_, n) => house(n)),
  )
  /** How many there are, and how far the farthest is from where one should be. */
  const told = async (filter?: string) => {
    const { coordinates, grains, objects, parts, ids } = await data.view(houses, {
      ...{ bounds: whole, crs: wgs84, pixel: 0.005, filter },
    })
    let [number, off] = [0, 0]
    const stands = (x: number, y: number) => {
      number++
      // Centres stand at 8.0023 and 50.0023 plus multiples of 0.006, and the distance to the
      // nearest of these is taken. An x of 8.0113 is 1.5 steps along, so 0.003 off, and would fail
      // the limit of 0.001.
      for (const along of [x - 8.0023, y - 50.0023])
        off = Math.max(off, Math.abs(along / 0.006 - Math.round(along / 0.006)) * 0.006)
    }
    for (let i = 0; i < ids.length; i++) {
      const [from, to] = [parts[objects[i]!]!, parts[objects[i + 1]!]!]
      // Where the second grain is set, the positions are the places of many houses. Otherwise the
      // object is a single one, given by two opposite corners, and its middle is worked out.
      if (grains![2 * i + 1])
        for (let n = from; n < to; n++) stands(coordinates[2 * n]!, coordinates[2 * n + 1]!)
      else {
        const [left, bottom, right, top] = coordinates.subarray(2 * from)
        stands((left! + right!) / 2, (bottom! + top!) / 2)
      }
    }
    return { number, isThere: off < 0.001 }
  }
  expect(await told()).toEqual({ number: 25_600, isThere: true })
  // The ids 5001 to 25,600 meet the condition. The others must not be counted into a crowd.
  expect(await told('OvID > 5000')).toEqual({ number: 20_600, isThere: true })
  // The house in column 80 from each of the first hundred rows, so that many crowds lose one and
  // none can be dropped as a whole.
  const gone = Array.from({ length: 100 }, (_, n) => house(160 * n + 80))
  await data.apply(
    houses.path,
    gone.map((before) => ({ dataset: 'Houses', id: before.id, before, after: null })),
  )
  expect(await told()).toEqual({ number: 25_500, isThere: true })
  await data.closeDatasource(houses.path)
  await data.openDatasource(houses.path)
  expect(await told()).toEqual({ number: 25_500, isThere: true })

  // An index of an older version says nothing of them: it serves until it is made anew.
  await data.closeDatasource(houses.path)
  // The companion file holds the index. It is changed between closing and opening, when `data`
  // does not have it in use.
  const companion = await StoredDatabase.open(store, '/Quorvi/Town.pqd')
  companion.db.run("UPDATE indexes SET head = json_remove(head, '$.crowds')")
  await companion.close()
  await data.openDatasource(houses.path)
  const { provisional, ids } = await data.view(houses, { bounds: whole, crs: wgs84, pixel: 0.005 })
  expect([provisional, ids.length > 1000]).toEqual([true, true])
  // Waits until the new index is there; only then are the houses told one by one again.
  await data.renewed(houses)
  expect(await told()).toEqual({ number: 25_500, isThere: true })
})

test.each([
  ['a road needs only where it bends', DatasetType.LINE, 3],
  ['a plot symbol needs all points that it was drawn through', DatasetType.CAD, 5],
])('%s', async (name, type, expected) => {
  // Four positions on a straight line and a fifth to the north of the last. The road keeps its
  // start, the corner and its end; the drawing keeps all five.
  const way = [0, 1, 2, 3].map((x) => [8 + x / 10, 50])
  const geometry = { type: 'LineString' as const, coordinates: [...way, [8.3, 50.3]] }
  await data.createDataset(path, { name, type, crs: wgs84 })
  await data.append({ path, dataset: name }, [{ geometry, values: {} }])
  const query = { bounds: { left: 8, right: 9, bottom: 50, top: 51 }, crs: wgs84, pixel: 0.001 }
  expect((await data.view({ path, dataset: name }, query)).coordinates).toHaveLength(2 * expected)
})

test('a damaged index is made anew: the objects are still there', async () => {
  const trees: DatasetRef = { path: '/Quorvi/Park.pqb', dataset: 'Trees' }
  await data.createDatasource(trees.path)
  await data.openDatasource(trees.path)
  await data.createDataset(trees.path, { name: 'Trees', type: DatasetType.POINT, crs: wgs84 })
  await data.append(
    trees,
    [8.1, 8.2].map((x) => ({ geometry: { type: 'Point', coordinates: [x, 50.5] }, values: {} })),
  )
  const seen = async () => (await data.view(trees, { bounds: whole, crs: wgs84, pixel: 0.001 })).ids.length
  expect(await seen()).toBe(2)
  await data.closeDatasource(trees.path)
  const companion = await StoredDatabase.open(store, '/Quorvi/Park.pqd')
  // The blocks go but the entry in `indexes` stays, so the damage comes to light only when the
  // index is read.
  companion.db.run('DELETE FROM blocks')
  await companion.close()
  await data.openDatasource(trees.path)
  expect(await seen()).toBe(2)
  expect(await data.featuresIn(trees, whole, wgs84, 9)).toHaveLength(2)
})

test('objects of a drawing that look alike share their look, which a painter then makes ready once', async () => {
  await data.createDataset(path, { name: 'Drawing', type: DatasetType.CAD, crs: wgs84 })
  // Makes a new style with each call, so the shared look found below cannot come from the input.
  const drawn = (x: number, color: string) => ({
    ...{ geometry: { type: 'Point' as const, coordinates: [x, 50] }, values: {} },
    style: { marker: { color } },
  })
  const [red, blue] = ['#FF0000', '#0000FF']
  await data.append({ path, dataset: 'Drawing' }, [drawn(8, red), drawn(8.3, blue), drawn(8.6, red)])
  const query = { bounds: { left: 7, right: 9, bottom: 49, top: 51 }, crs: wgs84, pixel: 0.001 }
  const { styles } = await data.view({ path, dataset: 'Drawing' }, query)
  expect(styles!.map((look) => look?.marker?.color)).toEqual([red, blue, red])
  // A Set compares objects by identity: 2 means that the first and the third have the very same
  // look, not just an equal one.
  expect(new Set(styles).size).toBe(2)
})

test('many objects at full detail ask the device for little more than their own bytes', async () => {
  // Set on the prototype, so handles that are already open are counted too. Fewer than 100 calls
  // for 40,000 objects rule out one call for each.
  const calls = vi.spyOn(MemoryHandle.prototype, 'getSize')
  const { ids } = await data.view(regions, { bounds: whole, crs: wgs84, pixel: 0 })
  await data.features(regions, [...ids.subarray(0, 1000)])
  expect([ids.length, calls.mock.calls.length < 100]).toEqual([200 ** 2, true])
  calls.mockRestore()
})

test('what came since the index was made is found after a restart without asking the device for each', async () => {
  const marks: DatasetRef = { path: '/Quorvi/Marks.pqb', dataset: 'Marks' }
  const come = (number: number) =>
    data.append(
      marks,
      Array.from({ length: number }, (_, i) => ({ ...point(0, [8 + i / 2000, 50.5]), values: {} })),
    )
  const look = () => data.view(marks, { bounds: whole, crs: wgs84, pixel: 0 })
  await data.createDatasource(marks.path)
  await data.openDatasource(marks.path)
  await data.createDataset(marks.path, { name: 'Marks', type: DatasetType.CAD, crs: wgs84 })
  await come(10)
  // This look has the index made with ten objects, so that the next thousand come after it.
  await look()
  await come(1000)
  await data.closeDatasource(marks.path)
  await data.openDatasource(marks.path)
  // Counting starts after the file is open: what matters is the first look, which has to take in
  // the thousand late objects.
  const calls = vi.spyOn(MemoryHandle.prototype, 'getSize')
  await look()
  expect(calls.mock.calls.length).toBeLessThan(100)
  calls.mockRestore()
})

test('a dataset can be looked at while many objects come in', async () => {
  const growing: DatasetRef = { path, dataset: 'Growing' }
  await data.createDataset(path, { name: 'Growing', type: DatasetType.POINT, crs: wgs84 })
  const some = Array.from({ length: 12_000 }, (_, i) => ({ ...point(i, [8 + random(), 50]), values: {} }))
  const bounds = { left: 8, right: 9, bottom: 49, top: 51 }
  const look = () => data.view(growing, { bounds, crs: wgs84, pixel: 0 })
  const looks = []
  for (let turn = 0; turn < 4; turn++) {
    // Not awaited, so the look runs while the next 12,000 objects are written. Promise.all below
    // makes the test fail if one of the four looks does.
    looks.push(look())
    await data.append(growing, some)
  }
  await Promise.all(looks)
  expect((await look()).ids).toHaveLength(4 * some.length)
})

test('an index of an older version serves until it is made anew, and misses nothing that came meanwhile', async () => {
  const marks: DatasetRef = { path: '/Quorvi/Old.pqb', dataset: 'Marks' }
  const look = (bounds: Bounds) => data.view(marks, { bounds, crs: wgs84, pixel: 0.01 })
  await data.createDatasource(marks.path)
  await data.openDatasource(marks.path)
  await data.createDataset(marks.path, { name: 'Marks', type: DatasetType.POINT, crs: wgs84 })
  const some = Array.from({ length: 25_000 }, () => point(0, [8 + random(), 50 + random()]))
  await data.append(
    marks,
    some.map((each) => ({ ...each, values: {} })),
  )
  const { ids } = await look(whole)
  await data.closeDatasource(marks.path)
  const companion = await StoredDatabase.open(store, '/Quorvi/Old.pqd')
  companion.db.run("UPDATE indexes SET head = json_remove(head, '$.form')")
  await companion.close()

  await data.openDatasource(marks.path)
  expect((await look(whole)).provisional).toBe(true)
  // Comes while the old index still serves, and lies west of `whole`, so it does not disturb the
  // comparison of the counts.
  const [added] = await data.append(marks, [{ ...point(0, [7, 50]), values: {} }])
  await data.renewed(marks)
  const { provisional, ids: present } = await look(whole)
  // Old and new index may thin out differently, so the counts need to agree within a tenth only.
  // `provisional` is absent, not false, once the index is new.
  expect([provisional, Math.abs(present.length / ids.length - 1) < 0.1]).toEqual([undefined, true])
  const beside = { left: 6, right: 7.5, bottom: 49, top: 51 }
  expect([...(await look(beside)).ids]).toEqual([added])
  await data.closeDatasource(marks.path)
  await data.openDatasource(marks.path)
  expect([...(await look(beside)).ids]).toEqual([added])
})
