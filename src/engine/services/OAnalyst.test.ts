/*
 * Runs buffers, overlays, Thiessen polygons and interpolations from order to stored result, on
 * small datasets whose answers can be worked out by hand. A test first calls `open`, which
 * replaces the shared map and analyst, then orders an analysis by dataset name and reads the
 * result back as areas, attributes or raster cells. Because map and analyst are module variables,
 * the helpers see whatever was opened last, and the tests must not run at the same time. Results
 * go into the datasource of their sources, so a second result of the same name is found under a
 * numbered one such as `Around_1`.
 */
import geodesic from 'geographiclib-geodesic'
import { expect, test } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import type { InterpolationParams } from '../analysis/interpolateDataset'
import type { OverlayName } from '../analysis/overlay'
import { Action } from '../codes/Action'
import { BufferEndType } from '../codes/BufferEndType'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { InterpolationAlgorithmType } from '../codes/InterpolationAlgorithmType'
import { PixelFormat } from '../codes/PixelFormat'
import { SearchMode } from '../codes/SearchMode'
import type { Field } from '../data/types'
import { editorOf } from '../edit/Editor'
import { fieldPath, openTestMap, type TestDataset, type TestMap } from '../edit/testMap'
import { boundsOf } from '../geometry/bounds'
import { carried } from '../geometry/carried'
import { transformer, unknownSystem, webMercator, wgs84 } from '../geometry/crs'
import { linesOf } from '../geometry/lines'
import { localPlane } from '../geometry/localPlane'
import { planeArea } from '../geometry/planeArea'
import { pointInRegion } from '../geometry/pointInRegion'
import { piecesOf, type Region } from '../geometry/region'
import { regionArea } from '../geometry/regionArea'
import type { CoordinateSystem, Geometry, Line } from '../geometry/types'
import { createSideWork } from '../worker/sideWork'
import { createOAnalyst } from './OAnalyst'

/**
 * A plane in metres, so that lengths and areas in most tests follow from plain arithmetic on the
 * coordinates.
 */
const metres = localPlane([0, 0])
const line = (...coordinates: Line): Geometry => ({ type: 'LineString', coordinates })
const point = (...coordinates: number[]): Geometry => ({ type: 'Point', coordinates })

let map: TestMap
let analyst: ReturnType<typeof createOAnalyst>
async function open(datasets: TestDataset[]) {
  // The map has to be there first: the analyst works on its session and with the side worker that
  // it starts.
  map = await openTestMap(datasets)
  const files = new DeviceFiles(memoryStore()) as unknown as FileService
  analyst = createOAnalyst(map.session, files, createSideWork(map.session.data, files, map.startSideWorker))
}
const field = (dataset: string) => ({ datasource: 'Field', dataset })
const planeSize = (region: Region) => piecesOf(region).reduce((sum, rings) => sum + planeArea(rings), 0)
/**
 * Sizes come in the order of the stored objects, rounded to a tenth; geographic data needs
 * `regionArea` as `sizeOf`, since the default measures coordinates as if they lay on a plane.
 */
const areas = async (dataset: string, sizeOf = planeSize) =>
  (await map.objects(dataset)).map(({ geometry }) => Math.round(sizeOf(geometry as Region) * 10) / 10)

// Flat ends give 1,000 m × 10 m for each side asked for. Round ends add two half circles, which
// with the default of 100 segments each make a polygon of 200 sides: 10,000 × sin 1.8° = 314.1,
// slightly less than the 314.16 of a true circle.
test.each<[string, object, area: number]>([
  ['left', { leftDistance: 10, endType: BufferEndType.FLAT }, 10_000],
  ['both sides', { leftDistance: 10, rightDistance: 10, endType: BufferEndType.FLAT }, 20_000],
  ['round', { leftDistance: 10, rightDistance: 10, endType: BufferEndType.ROUND }, 20_314.1],
])('a buffer of a road of 1,000 m, %s', async (_, parameter, area) => {
  await open([{ name: 'Road', type: DatasetType.LINE, crs: metres, objects: [line([0, 0], [1000, 0])] }])
  const option = { showResult: true, geoStyle: { FillOpaqueRate: 70 } }
  await analyst.createBuffer(field('Road'), field('Buffer'), parameter, false, true, option)
  expect(await areas('Buffer')).toEqual([area])
  // A shown result is added on top, hence layer 0, and an opaque rate of 70 percent has to arrive
  // as an opacity of 0.7.
  expect(map.session.document!.layers[0]).toMatchObject({
    dataset: 'Buffer',
    style: { fill: { opacity: 0.7 } },
  })
})

test('several distances around a point, as rings, each with what the point says and its own radius', async () => {
  const well = { geometry: point(5, 5), values: {} }
  await open([{ name: 'Wells', type: DatasetType.POINT, crs: metres, objects: [well] }])
  // Out of order on purpose of the check below: distances are sorted before the zones are made, so
  // the results run from 10 to 30.
  const radiuses = [30, 10, 20]
  await analyst.createMultiBuffer(field('Wells'), field('Rings'), radiuses, 'Meter', 100, false, true, true)
  // Each ring lacks the smaller zones. The full zones measure 314.1, 1,256.4 and 2,827.0, so
  // 1,256.4 − 314.1 = 942.3 and 2,827.0 − 1,256.4 = 1,570.5 remain.
  expect(await areas('Rings')).toEqual([314.1, 942.3, 1570.5])
  expect((await map.objects('Rings')).map(({ values }) => values.Radius)).toEqual([10, 20, 30])
})

test.each([
  ['degrees', wgs84],
  ['what looks like degrees', unknownSystem],
])('distances are metres for data in %s, far north and across the edge of the world', async (_, crs) => {
  // At 70° north a degree of longitude is only about a third as long as at the equator, and the
  // second hut lies some 11 m from the 180° line, so its zone must cross it.
  const places = [point(30, 70), point(179.9999, -17)]
  await open([{ name: 'Huts', type: DatasetType.POINT, crs, objects: places }])
  const parameter = { leftDistance: 100, rightDistance: 100, endType: BufferEndType.ROUND }
  await analyst.createBuffer(field('Huts'), field('Around'), parameter)
  // The same name again, now as a union: the name is taken, so this result becomes `Around_1`.
  await analyst.createBuffer(field('Huts'), field('Around'), parameter, true)
  // A 200-sided polygon of radius 100 m measures 31,410.8 m²; the precision of −1 allows a
  // difference of less than 5 m².
  for (const area of await areas('Around', regionArea)) expect(area).toBeCloseTo(31_410.8, -1)
  expect(await areas('Around_1', regionArea)).toEqual([expect.closeTo(2 * 31_410.8, -1)])
  const edge = (await map.objects('Around'))[1].geometry!.coordinates as Line[]
  // Latitudes here are near −17, so keeping the positive numbers leaves longitudes alone. 100 m
  // are about 0.00094° at that latitude, and 179.9999 + 0.00094 = 180.00084: the zone runs on past
  // 180 instead of jumping to −180.
  expect(Math.max(...edge.flat(2).filter((x) => x > 0))).toBeCloseTo(180.00084, 4)
})

const box = (left: number, bottom: number, right: number, top: number): Line => [
  [left, bottom],
  [right, bottom],
  [right, top],
  [left, top],
  [left, bottom],
]
/**
 * One country in two boxes that touch at the 180° line. That shared edge is no coast, so no zone
 * may grow along it as if it were an outer border.
 */
const islands: Geometry = {
  type: 'MultiPolygon',
  coordinates: [[box(177, -18, 180, -16)], [box(-180, -18, -179, -16)]],
}
/**
 * A coast with a point at each degree along 75° south. The ring is then closed down the 180° line
 * and along the pole, edges that exist in the coordinates only and not on the ground.
 */
const coast = Array.from({ length: 361 }, (_, n) => [n - 180, -75])
const aroundPole: Geometry = {
  type: 'Polygon',
  coordinates: [[[-180, -90], ...coast, [180, -90], [-180, -90]]],
}

// Areas are in square kilometres and include the country itself along with its zone of 50 km.
test.each<[string, CoordinateSystem, Geometry, area: number]>([
  ['on both sides of 180°', wgs84, islands, 166_843],
  ['on both sides of 180°, on a Mercator map', webMercator, islands, 166_843],
  ['around a pole', wgs84, aroundPole, 9_290_825],
])('a country %s has its zone there and nowhere else', async (_, crs, country, area) => {
  const [there, back] = [transformer(wgs84, crs), transformer(crs, wgs84)]
  // Without a transformer the shape is already in the system of the dataset and is stored as it
  // stands.
  const lying = there ? carried(country, there, 1) : country
  await open([{ name: 'Land', type: DatasetType.REGION, crs, objects: [lying] }])
  for (const isUnion of [false, true]) {
    // With no end type given, one distance serves both sides. The second round finds `Near` taken,
    // which is why the union is read from `Near_1`.
    await analyst.createBuffer(field('Land'), field('Near'), { leftDistance: 50_000 }, isUnion)
    const [{ geometry }] = await map.objects(isUnion ? 'Near_1' : 'Near')
    const zone = back ? carried(geometry!, back, 1) : geometry!
    // Dividing by 1e6 turns square metres into square kilometres; the ratio may be off by less
    // than 0.00005, so a zone along a false border would show.
    expect(regionArea(zone as Region) / 1e6 / area).toBeCloseTo(1, 4)
    expect(boundsOf(zone)).toMatchObject({ left: expect.closeTo(-180, 4), right: expect.closeTo(180, 4) })
  }
})

// 89.9° is about 11 km from the pole and −89° about 112 km, so a zone of 200 km holds the pole in
// every case, on a Mercator map too, where the pole itself has no finite place.
test.each([
  ['degrees', wgs84, 90, 89.9],
  ['degrees', wgs84, -90, -89],
  ['metres', webMercator, 90, 89.9],
  ['metres', webMercator, -90, -89],
])('a zone in %s that holds a pole is whole, without a seam', async (_, crs, pole, latitude) => {
  const hut = transformer(wgs84, crs)?.([10, latitude]) ?? [10, latitude]
  await open([{ name: 'Huts', type: DatasetType.POINT, crs, objects: [point(...hut)] }])
  await analyst.createBuffer(field('Huts'), field('Near'), { leftDistance: 200_000 })
  const [{ geometry }] = await map.objects('Near')
  // An equal-area projection centred on the pole: areas stay true there, so the plane area can be
  // compared with that of a circle of 200 km.
  const definition = `+proj=laea +lat_0=${pole} +datum=WGS84 +units=m +no_defs`
  // Seen as the map draws it: straight from corner to corner.
  const seen = carried(geometry!, transformer(crs, { name: '', definition })!, 1)
  expect(planeSize(seen as Region) / (Math.PI * 200_000 ** 2)).toBeCloseTo(1, 2)
  // One line means one outer ring: no hole at the pole and no second piece along the 180° line.
  expect(linesOf(geometry!)).toHaveLength(1)
})

test('zones come in the order of their objects, wherever these lie', async () => {
  // Neighbours such as 10 and 10.1 are kept apart in the list, so results grouped by where they
  // lie would come out in another order.
  const objects = [10, 100, 10.1, -60, 100.1].map((x) => point(x, 20))
  await open([{ name: 'Huts', type: DatasetType.POINT, crs: wgs84, objects }])
  await analyst.createBuffer(field('Huts'), field('Near'), { leftDistance: 100 })
  const lefts = (await map.objects('Near')).map(({ geometry }) => boundsOf(geometry!).left)
  // 100 m are about 0.001° at 20° north, so each zone's left edge stays within the tolerance of
  // 0.005° and still tells 10 from 10.1.
  expect(lefts).toEqual([10, 100, 10.1, -60, 100.1].map((x) => expect.closeTo(x, 2)))
})

test('damaged shapes are repaired or left out with a word, and the rest comes through', async () => {
  // The ring crosses itself at (5, 5). Repaired, it is two triangles of 25 each, which gives the
  // 50 expected below.
  const bow: Line = [
    [0, 0],
    [10, 10],
    [10, 0],
    [0, 10],
    [0, 0],
  ]
  // Runs out and back on one line and encloses nothing, so no repair can make a region of it.
  const flat: Line = [
    [0, 0],
    [10, 10],
    [0, 0],
    [0, 0],
  ]
  const sound: Line = [
    [0, 0],
    [10, 0],
    [10, 10],
    [0, 10],
    [0, 0],
  ]
  const objects = [bow, flat, sound].map((ring): Geometry => ({ type: 'Polygon', coordinates: [ring] }))
  await open([{ name: 'Parcels', type: DatasetType.REGION, crs: metres, objects }])
  const leftOut: number[] = []
  const work = { onLeftOut: (count: number) => leftOut.push(count) }
  // A distance of 0 adds no zone, so the areas are those of the repaired shapes themselves.
  await analyst.createBuffer(field('Parcels'), field('Near'), { leftDistance: 0 }, false, true, {}, work)
  // The list holds one entry of 1: the loss was told once, for one shape.
  expect([await areas('Near'), leftOut]).toEqual([[50, 100], [1]])
})

const square = (from: number, to: number) => box(from, from, to, to)
/**
 * Required and with a default of '?', so that the nulls expected from the overlays also prove that
 * the default isn't filled in where a piece has no source.
 */
const text: Field = {
  ...{ name: 'Name', caption: 'Name', type: FieldType.TEXT, length: 0 },
  ...{ required: true, defaultValue: '?', system: false },
}
const named = (Name: string, ring: Line) => ({
  geometry: { type: 'Polygon', coordinates: [ring] } as Geometry,
  values: { Name },
})

const depth = { ...text, name: 'Depth', type: FieldType.DOUBLE, defaultValue: null }
const measured = ([x, y]: number[], Depth: number) => ({ geometry: point(x, y), values: { Depth } })
/**
 * Cells of 20 m over 100 m make 5 × 5. Rows run from the top, so index 12 is the middle cell,
 * centred on (50, 50), and index 20 the bottom left one, centred on (10, 10).
 */
const grid = {
  ...{ type: InterpolationAlgorithmType.IDW, searchMode: SearchMode.KDTREE_FIXED_COUNT, resolution: 20 },
  bounds: { left: 0, bottom: 0, right: 100, top: 100 },
}

// The squares of 10,000 share 50 × 50 = 2,500, which leaves 7,500 of each. An update keeps the
// second square whole and only the rest of the first.
test.each<[OverlayName, found: [area: number, a: string | null, b?: string | null][]]>([
  ['clip', [[2500, 'A']]],
  ['erase', [[7500, 'A']]],
  ['intersect', [[2500, 'A', 'B']]],
  [
    'identity',
    [
      [2500, 'A', 'B'],
      [7500, 'A', null],
    ],
  ],
  [
    'union',
    [
      [2500, 'A', 'B'],
      [7500, 'A', null],
      [7500, null, 'B'],
    ],
  ],
  [
    'xOR',
    [
      [7500, 'A', null],
      [7500, null, 'B'],
    ],
  ],
  [
    'update',
    [
      [7500, 'A'],
      [10000, 'B'],
    ],
  ],
])('%s of two squares gives each piece the attributes of those that it comes from', async (name, found) => {
  await open([
    {
      name: 'One',
      type: DatasetType.REGION,
      crs: metres,
      fields: [text],
      objects: [named('A', square(0, 100))],
    },
    {
      name: 'Other',
      type: DatasetType.REGION,
      crs: metres,
      fields: [text],
      objects: [named('B', square(50, 150))],
    },
  ])
  await analyst[name](field('One'), field('Other'), field('Overlay'))
  const sizes = await areas('Overlay')
  const values = (await map.objects('Overlay')).map(({ values }) => [values.Name, values.Name_1])
  // Clip, erase and update have no `Name_1`, which reads as undefined and is dropped; null stays,
  // because it says that the field exists but the piece has nothing from that side.
  expect(sizes.map((size, n) => [size, ...values[n].filter((value) => value !== undefined)])).toEqual(found)
})

test('drawings are laid over each other by the shapes that fit, and keep their looks', async () => {
  const region: Geometry = { type: 'Polygon', coordinates: [square(0, 100)] }
  const style = { line: { color: '#FF0000' } }
  // The first three reach into the mask from 50 to 150, the line with its right half; the last
  // point lies outside it.
  const shapes = [point(60, 60), line([0, 70], [100, 70]), region, point(10, 10)]
  const objects = shapes.map((geometry) => ({ geometry, style, text: 'Seen', values: {} }))
  const mask: Geometry = { type: 'Polygon', coordinates: [square(50, 150)] }
  const drawing = { type: DatasetType.CAD, crs: metres }
  await open([
    { ...drawing, name: 'Plan', objects },
    { ...drawing, name: 'Area', objects: [mask, point(10, 10)] },
    { ...drawing, name: 'Notes', objects: [point(10, 10)] },
  ])
  // The mask's dataset also holds a point, which must not keep its region from clipping.
  await analyst.clip(field('Plan'), field('Area'), field('Inside'))
  expect(await map.objects('Inside')).toMatchObject(
    ['Point', 'LineString', 'Polygon'].map((type) => ({ geometry: { type }, style, text: 'Seen' })),
  )
  const leftOut: number[] = []
  const work = { onLeftOut: (count: number) => leftOut.push(count) }
  await analyst.union(field('Plan'), field('Area'), field('Both'), {}, work)
  // Only regions take part in a union. Two points and a line of `Plan` and one point of `Area` are
  // left out, 4 in all, told as one sum.
  expect([await areas('Both'), leftOut]).toEqual([[2500, 7500, 7500], [4]])
  // `Notes` holds no region at all, so there is nothing to clip with and the call has to fail.
  await expect(analyst.clip(field('Plan'), field('Notes'), field('None'))).rejects.toMatchObject({
    name: 'WrongKind',
  })
})

test('the points of a drawing are enough for polygons around them and for a grid of their values', async () => {
  const objects = [
    measured([0, 50], 10),
    measured([100, 50], 30),
    { geometry: line([0, 0], [70, 70]), values: { Depth: 99 } },
  ]
  await open([{ name: 'Plan', type: DatasetType.CAD, crs: metres, fields: [depth], objects }])
  await analyst.thiessenAnalyst(field('Plan'), field('Cells'))
  expect(await areas('Cells')).toHaveLength(2)
  await analyst.interpolate(field('Plan'), field('Depths'), grid, 'Depth')
  const query = { bounds: grid.bounds, crs: metres, width: 5, height: 5 }
  const { bands } = await map.session.data.raster({ path: fieldPath, dataset: 'Depths' }, query)
  // The middle is 50 m from both points, so it gets (10 + 30) / 2 = 20.
  expect(bands[0][12]).toBeCloseTo(20, 6)
})

test('datasets that lie apart are told, and leave no empty one', async () => {
  // 100 m lie between the squares, so clipping one by the other yields no object.
  const [one, other] = [square(0, 100), square(200, 300)].map((ring) => [named('A', ring)])
  const regions = { type: DatasetType.REGION, crs: metres, fields: [text] }
  await open([
    { ...regions, name: 'One', objects: one },
    { ...regions, name: 'Other', objects: other },
  ])
  await expect(analyst.clip(field('One'), field('Other'), field('Both'))).rejects.toMatchObject({
    name: 'BadValue',
  })
  // Still just the two sources: the failed clip must not leave a third dataset behind.
  expect((await map.session.data.datasource(fieldPath)).datasets).toHaveLength(2)
})

test('surveyed lines keep their heights under a region of another coordinate system', async () => {
  await open([
    { name: 'Pipe', type: DatasetType.LineZ, crs: wgs84, objects: [line([0, 0, 10], [0.02, 0, 30])] },
    {
      name: 'Town',
      type: DatasetType.REGION,
      crs: webMercator,
      objects: [{ type: 'Polygon', coordinates: [square(-1113.1949, 1113.1949)] }],
    },
  ])
  await analyst.clip(field('Pipe'), field('Town'), field('Inside'))
  const [[start, end]] = (await map.objects('Inside')).map(({ geometry }) => geometry!.coordinates as Line)
  // The cut at 0.01° is a new point with a height between its neighbours: halfway from 10 to 30 is
  // 20. The result stays in the degrees of the pipe.
  expect([start, end]).toEqual([
    [0, 0, 10],
    [expect.closeTo(0.01, 6), expect.closeTo(0, 9), expect.closeTo(20, 1)],
  ])
})

test('a union makes no heights up for regions that have none', async () => {
  // Each corner takes its x as its height, so heights that were carried over would be easy to see.
  const high = square(0, 100).map(([x, y]) => [x, y, x])
  await open([
    {
      name: 'Dam',
      type: DatasetType.RegionZ,
      crs: metres,
      objects: [{ type: 'Polygon', coordinates: [high] }],
    },
    {
      name: 'Town',
      type: DatasetType.REGION,
      crs: metres,
      objects: [{ type: 'Polygon', coordinates: [square(50, 150)] }],
    },
  ])
  await analyst.union(field('Dam'), field('Town'), field('Both'))
  const positions = (await map.objects('Both')).flatMap(({ geometry }) => linesOf(geometry!).flat())
  // All positions have two numbers. Pieces of `Town` alone have no heights to offer, so the whole
  // result goes without.
  expect(new Set(positions.map(({ length }) => length))).toEqual(new Set([2]))
})

test('Thiessen polygons end at a region that was picked or drawn; doubled points are told', async () => {
  // The last two are the same place, which can have only one cell; the other point counts as left
  // out.
  const wells = [point(250, 500), point(750, 500), point(750, 500)]
  const town: Geometry = { type: 'Polygon', coordinates: [square(0, 1000)] }
  await open([
    { name: 'Wells', type: DatasetType.POINT, crs: metres, fields: [text], objects: wells },
    { name: 'Town', type: DatasetType.REGION, crs: metres, objects: [town] },
  ])
  const leftOut: number[] = []
  const work = { onLeftOut: (count: number) => leftOut.push(count) }
  const picked = { selectRegion: { layerPath: 'Town@Field', geoId: 1 } }
  await analyst.thiessenAnalyst(field('Wells'), field('Thiessen'), picked, work)
  // The border between the wells runs at x = 500 and halves the town of 1,000 × 1,000 m.
  expect([await areas('Thiessen'), leftOut]).toEqual([[500_000, 500_000], [1]])

  // Nothing has been drawn yet, so asking for the drawn region fails before any work begins.
  await expect(
    analyst.thiessenAnalyst(field('Wells'), field('Drawn'), { drawRegion: true }),
  ).rejects.toThrow()
  await editorOf(map.session).setAction(Action.CREATEPOLYGON)
  // Taps are in degrees, while the wells are in metres. The limit therefore has to be carried into
  // the system of the wells; 0.002° are about 223 m here.
  const corners: Line = [
    [0, 0],
    [0.002, 0],
    [0.002, 0.012],
  ]
  await map.tap(...corners)
  await analyst.thiessenAnalyst(field('Wells'), field('Drawn'), { drawRegion: true })
  // The taps leave the ring open, so the first corner is repeated to close it for measuring.
  const drawn = regionArea({ type: 'Polygon', coordinates: [[...corners, corners[0]]] })
  const sum = (await areas('Drawn')).reduce((one, other) => one + other)
  // Together the cells must fill the drawn triangle, however many wells share it.
  expect(sum / drawn).toBeCloseTo(1, 4)
})

// The towns lie on both sides of the 180° line and one on the south pole, where distances measured
// in plain degrees would pick the wrong neighbour.
test('all over the earth each place belongs to the nearest point', async () => {
  const towns = [
    [-149.9, 61.2],
    [-157.9, 21.3],
    [174.8, -41.3],
    [18.4, -33.9],
    [-21.9, 64.1],
    [116.4, 39.9],
    [-58.4, -34.6],
    [0, -90],
  ]
  const objects = towns.map((town) => point(...town))
  await open([{ name: 'Towns', type: DatasetType.POINT, crs: wgs84, objects }])
  await analyst.thiessenAnalyst(field('Towns'), field('Cells'))
  const cells = (await map.objects('Cells')).map(({ geometry }) => geometry as Region)
  const wrong: Line = []
  // Samples each 10° from −175 to 175 and −85 to 85: 36 × 18 = 648 places, none of them on the
  // 180° line or a pole.
  for (let x = -175; x < 180; x += 10)
    for (let y = -85; y < 90; y += 10) {
      // `Inverse` takes latitude before longitude, the other way round from the coordinates here,
      // and gives the distance in metres as `s12`.
      const far = towns.map(([lon, lat]) => geodesic.Geodesic.WGS84.Inverse(y, x, lat, lon).s12!)
      // Relies on the cells being stored in the order of the towns.
      const owners = far.filter((_, n) => pointInRegion([x, y], cells[n]))
      // Neither a gap nor an overlap passes, as each needs exactly one owner. The 0.3 percent
      // leaves room near borders: with the nearest town at 5,000 km, the owner may be 15 km
      // farther.
      if (owners.length !== 1 || owners[0] > Math.min(...far) * 1.003) wrong.push([x, y])
    }
  expect(wrong).toEqual([])
})

test('a picked cell of such polygons holds one well, without slivers of its neighbours', async () => {
  const wells = [
    point(10.0021, 50.0013),
    point(10.0057, 50.0002),
    point(10.0093, 50.0031),
    point(10.0049, 50.0047),
  ]
  await open([{ name: 'Wells', type: DatasetType.POINT, crs: wgs84, objects: wells }])
  await analyst.thiessenAnalyst(field('Wells'), field('Cells'))
  // Each cell, limited to itself, should give that same cell again. Borders that don't meet
  // exactly would let strips of neighbouring cells in as extra objects.
  for (const geoId of [1, 2, 3, 4]) {
    const selectRegion = { layerPath: 'Cells@Field', geoId }
    await analyst.thiessenAnalyst(field('Wells'), field('Cell'), { selectRegion })
  }
  const { datasets } = await map.session.data.datasource(fieldPath)
  // The wells, their four cells, then four results with one object each.
  expect(datasets.map(({ count }) => count)).toEqual([4, 4, 1, 1, 1, 1])
})

test.each<[string, Partial<InterpolationParams>, beside?: number]>([
  ['inverse distance', {}, 11.04],
  [
    'a fixed radius with too few points in it',
    { searchMode: SearchMode.KDTREE_FIXED_RADIUS, searchRadius: 1 },
  ],
  ['a spline', { type: InterpolationAlgorithmType.RBF }],
  ['ordinary kriging', { type: InterpolationAlgorithmType.KRIGING }],
  [
    'ordinary kriging by blocks',
    { type: InterpolationAlgorithmType.KRIGING, searchMode: SearchMode.QUADTREE },
  ],
  ['simple kriging', { type: InterpolationAlgorithmType.SIMPLE_KRIGING, mean: 25 }],
  ['universal kriging', { type: InterpolationAlgorithmType.UNIVERSAL_KRIGING, exponent: 1 }],
])('in the middle of a square of four wells every one counts the same: %s', async (_, params, beside) => {
  const corners = [
    [0, 0],
    [100, 0],
    [0, 100],
    [100, 100],
  ]
  // The wells get 10, 20, 30 and 40, with a mean of 25.
  const objects = corners.map((corner, n) => measured(corner, 10 * (n + 1)))
  await open([{ name: 'Wells', type: DatasetType.POINT, crs: metres, fields: [depth], objects }])
  await analyst.interpolate(field('Wells'), field('Depths'), { ...grid, ...params }, 'Depth')
  const query = { bounds: grid.bounds, crs: metres, width: 5, height: 5 }
  const { bands } = await map.session.data.raster({ path: fieldPath, dataset: 'Depths' }, query)
  expect(bands[0][12]).toBeCloseTo(25, 3)
  // Bottom left cell, with squared distances 200, 8,200, 8,200 and 16,200 to the wells. Weighted
  // by their inverses, 10, 20, 30 and 40 give 11.04, which checks the weights as the middle can't.
  if (beside) expect(bands[0][20]).toBeCloseTo(beside, 2)
})

test.each<[string, Partial<InterpolationParams>, mean: number, far?: number]>([
  ['all 120', { expectedCount: 2_147_483_647 }, 59.5],
  ['110 of 120', { expectedCount: 110 }, 54.5],
  ['all within a radius', { searchMode: SearchMode.KDTREE_FIXED_RADIUS, searchRadius: 61 }, 59.5],
  ['all, however little they weigh', { expectedCount: 120, power: 100 }, 59.5, 1e8],
])('inverse distance goes by as many points as somebody wants: %s', async (_, params, mean, far = 60) => {
  const objects = Array.from({ length: 120 }, (_, n) => {
    // Each point is farther than the one before by a billionth, so the nearest 110 are surely
    // those with the values 0 to 109, whose mean is 54.5; all 120 have 59.5.
    const away = far * (1 + n * 1e-9)
    return measured([away * Math.cos(n), away * Math.sin(n)], n)
  })
  await open([{ name: 'Ring', type: DatasetType.POINT, crs: metres, fields: [depth], objects }])
  const bounds = { left: -far, bottom: -far, right: far, top: far }
  // The side is twice `far`, so cells of `far` / 2.5 make five across, with the middle one centred
  // on the ring.
  const order = { ...grid, bounds, resolution: far / 2.5, ...params }
  await analyst.interpolate(field('Ring'), field('Middle'), order, 'Depth')
  const query = { bounds, crs: metres, width: 5, height: 5 }
  const { bands } = await map.session.data.raster({ path: fieldPath, dataset: 'Middle' }, query)
  expect(bands[0][12]).toBeCloseTo(mean, 3)
})

test('far north the nearest point counts, though it is more degrees away', async () => {
  const objects = [measured([0, 70], 1), measured([10, 66], 2)]
  await open([{ name: 'Stations', type: DatasetType.POINT, crs: wgs84, fields: [depth], objects }])
  const bounds = { left: 0, bottom: 36, right: 20, top: 72 }
  const order = { ...grid, bounds, resolution: 4, expectedCount: 1 }
  await analyst.interpolate(field('Stations'), field('Nearest'), order, 'Depth')
  const query = { bounds, crs: wgs84, width: 5, height: 9 }
  const { bands } = await map.session.data.raster({ path: fieldPath, dataset: 'Nearest' }, query)
  // The top row lies at 70° north, at 2°, 6°, 10°, 14° and 18° east. At 10° the first station is
  // 10° away but only about 380 km, the second 4° but about 445 km; from 14° on the second is
  // nearer.
  expect([...bands[0].slice(0, 5)]).toEqual([1, 1, 1, 2, 2])
})

test.each([
  ['double', PixelFormat.DOUBLE, 4_123_456.789012],
  ['32 bits', PixelFormat.BIT32, 1_234_567_891],
])('a grid of %s keeps every digit', async (_, format, value) => {
  const objects = [measured([0, 0], value), measured([100, 100], value)]
  await open([{ name: 'Wells', type: DatasetType.POINT, crs: metres, fields: [depth], objects }])
  await analyst.interpolate(field('Wells'), field('Depths'), grid, 'Depth', 1, format)
  const query = { bounds: grid.bounds, crs: metres, width: 5, height: 5 }
  const { bands, ranges } = await map.session.data.raster({ path: fieldPath, dataset: 'Depths' }, query)
  // Both wells have the same value, so every cell and both ends of the range must equal it.
  for (const cell of [...bands[0], ...ranges[0]]) expect(cell).toBeCloseTo(value, 6)
})

test('a trend that the values follow exactly goes on between them; whole numbers are rounded', async () => {
  const places = [
    [0, 0],
    [90, 10],
    [10, 80],
    [100, 100],
    [40, 60],
    [70, 30],
  ]
  // The values follow x + 2y exactly, so a fitted trend has no rest to spread and must meet that
  // formula in each cell.
  const objects = places.map(([x, y]) => measured([x, y], x + 2 * y))
  await open([{ name: 'Slope', type: DatasetType.POINT, crs: metres, fields: [depth], objects }])
  const params = { ...grid, type: InterpolationAlgorithmType.UNIVERSAL_KRIGING, range: 50, sill: 10 }
  await analyst.interpolate(field('Slope'), field('Real'), params, 'Depth', 1)
  await analyst.interpolate(field('Slope'), field('Whole'), params, 'Depth', 0.23, PixelFormat.BIT32)
  const query = { bounds: grid.bounds, crs: metres, width: 5, height: 5 }
  const cells = async (dataset: string) =>
    [...(await map.session.data.raster({ path: fieldPath, dataset }, query)).bands[0]].slice(0, 3)
  // The first three cells of the top row are centred on y = 90 and x = 10, 30 and 50: 10 + 180 =
  // 190, then 210 and 230.
  const expected = [190, 210, 230]
  expect(await cells('Real')).toEqual(expected.map((value) => expect.closeTo(value, 3)))
  // Scaled by 0.23 they are 43.7, 48.3 and 52.9. Rounding gives 44, 48 and 53, while cutting off
  // the fractions would give 43 and 52.
  expect(await cells('Whole')).toEqual([44, 48, 53])
})

// The last size is positive but would ask for a million cells each way, 1e12 in all.
test.each([0, -1, Number.NaN, 0.0001])(
  'a cell size of %s is refused, and nothing is left',
  async (resolution) => {
    const objects = [measured([0, 0], 1), measured([100, 100], 2)]
    await open([{ name: 'Wells', type: DatasetType.POINT, crs: metres, fields: [depth], objects }])
    await expect(
      analyst.interpolate(field('Wells'), field('Depths'), { ...grid, resolution }, 'Depth'),
    ).rejects.toMatchObject({ name: 'BadValue' })
    // Only `Wells` is left, so the refusal came without a dataset for the result staying behind.
    expect((await map.session.data.datasource(fieldPath)).datasets).toHaveLength(1)
  },
)
