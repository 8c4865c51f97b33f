/*
 * Drives the collector through whole collections: choose a dataset, start a mode, add positions or
 * taps, submit. Then it looks at the stored objects, the history and the unfinished tracks. The
 * test map brings session, data and gestures, while `device` brings files in memory and positions
 * by script. Tracks lie in those files, so a second collector over the same devices sees what a
 * page would find after a restart. Positions and taps count only once a dataset is set and a mode
 * started, which is why most tests begin with `begin`.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { OVCollectorType } from '../codes/OVCollectorType'
import { plainField } from '../data/plainField'
import { changeSystem } from '../document/changeSystem'
import { allLayers } from '../document/layerTree'
import { newMap } from '../document/newMap'
import { editorOf } from '../edit/Editor'
import { fieldPath, openTestMap, type TestMap } from '../edit/testMap'
import { webMercator } from '../geometry/crs'
import { lineLength } from '../geometry/lineLength'
import { localPlane } from '../geometry/localPlane'
import type { Line } from '../geometry/types'
import { createSession } from '../session/createSession'
import { createLayerOperations } from './layers'
import { createOCollector } from './OCollector'

/** A device that walks: each question for the position takes the next one. */
function device(walk: Line) {
  const files = new DeviceFiles(memoryStore()) as unknown as FileService
  // A copy, because the places are taken off one by one and `corner` is shared by the tests.
  const way = [...walk]
  const position = {
    current: async () => {
      // The last place is never used up: whoever asks more often than the walk is long gets it
      // again and again.
      const [longitude, latitude] = way.length > 1 ? way.shift()! : way[0]
      return { longitude, latitude, accuracy: 3, time: 0 }
    },
  }
  return { files, position }
}

/**
 * Two steps east along the equator and one north, each 0.001 degrees or about 111 m.
 */
const corner: Line = [
  [0, 0],
  [0.001, 0],
  [0.002, 0],
  [0.002, 0.001],
]
const { LINE_GPS_PATH, LINE_GPS_POINT } = OVCollectorType
const roads = { name: 'Roads', type: DatasetType.LINE }
/**
 * A layer is named after its dataset and its datasource.
 */
const layerPath = 'Roads@Field'

// Some tests stop the clock. Left that way, it would stand still for the tests after them, too.
afterEach(() => void vi.useRealTimers())

/**
 * Goes as far as the first position. The devices are handed in so that a test can change them or
 * give them to a second collector.
 */
const begin = async (map: TestMap, devices: ReturnType<typeof device>, mode: number) => {
  const collector = createOCollector(map.session, devices)
  await collector.setDataset({ layerPath })
  await collector.startCollect(mode)
  return collector
}

test('a hidden layer that takes objects shows, with its group; where the scale hides it, the way there is known', async () => {
  const map = await openTestMap([roads])
  const { session } = map
  session.change((document) => {
    // The layer is hidden in three ways: by its own switch, by that of the group around it, and by
    // its scale limit.
    const hidden = { name: 'Works', caption: 'Works', visible: false, minScale: 0, maxScale: 0, opacity: 1 }
    const layers = document.layers.map((layer) => ({ ...layer, visible: false, minScale: 25_000 }))
    return { ...document, layers: [{ kind: 'group', ...hidden, layers }] }
  })
  const layers = createLayerOperations(session)
  // No zooming helps while the layer is switched off, so there is no direction to give.
  expect(await layers.getZoomToLayer(layerPath)).toBeUndefined()
  // Starting switches on the layer and its group but leaves the scale limits alone, so that now
  // zooming in is what is missing.
  await begin(map, device(corner), LINE_GPS_PATH)
  expect(allLayers(session.document!.layers).map(({ layer }) => layer.visible)).toEqual([true, true])
  expect(await layers.getZoomToLayer(layerPath)).toBe('in')
  await layers.setMinVisibleScale(layerPath, 0)
  // A group's limit counts for the layers within it. The answers place the view between 1:25 000
  // and 1:50 000: a maximum of 50 000 on the group asks for zooming out, one of 25 000 for
  // nothing.
  await layers.setMaxVisibleScale('Works', 50_000)
  expect(await layers.getZoomToLayer(layerPath)).toBe('out')
  await layers.setMaxVisibleScale('Works', 25_000)
  expect(await layers.getZoomToLayer(layerPath)).toBeUndefined()
})

test('a walk becomes one line, and the next one begins empty', async () => {
  const map = await openTestMap([roads])
  const collector = await begin(map, device(corner), OVCollectorType.LINE_GPS_PATH)
  // Nothing has been collected yet, which is answered with false and is no error.
  expect(await collector.submit()).toBe(false)
  for (const _ of corner) await collector.addGPSPoint()
  // Both calls start before either has ended. The walk must be stored by one of them, and the
  // other has to find nothing left.
  expect(await Promise.all([collector.submit(), collector.submit()])).toEqual([true, false])
  const [road, ...others] = await map.objects('Roads')
  expect(others).toEqual([])
  expect(road.geometry?.coordinates).toEqual(corner)
  // Two steps along the equator of 111.32 m and one north of 110.57 m make 333.2 m. The steps
  // differ because the earth is measured as an ellipsoid.
  expect(lineLength(road.geometry?.coordinates as Line)).toBeCloseTo(333.2, 1)
  // One position is no line. If places of the stored walk were still there, this submit would
  // succeed.
  await collector.addGPSPoint()
  expect(await collector.submit()).toBe(false)
})

test('a walk goes on where it was when the map gets other coordinate systems, also one that ends before it', async () => {
  const map = await openTestMap([roads])
  const collector = await begin(map, device(corner), OVCollectorType.LINE_GPS_PATH)
  // A gnomonic map reaches less than half of the globe around its centre, here 180 degrees east.
  // The walk near 0 degrees has no place in it, so coordinates kept in the map's system alone
  // could not come back from there.
  const elsewhere = { name: 'Fiji', definition: '+proj=gnom +lat_0=0 +lon_0=180 +datum=WGS84 +units=m' }
  const systems = [elsewhere, webMercator]
  for (const _ of corner) {
    await collector.addGPSPoint()
    // `splice(0)` empties the list, so both changes happen after the first position and the other
    // three are added in the last system.
    for (const system of systems.splice(0)) {
      map.session.change((document) => changeSystem(document, system))
      // Asked for after each change, so that the collector has to answer in the system without a
      // place for the walk, too.
      await collector.getPositionReport()
    }
  }
  expect(await collector.submit()).toBe(true)
  const [road] = await map.objects('Roads')
  // Converting there and back costs the last digits, so the numbers are compared to nine decimals.
  const coordinates = corner.map((place) => place.map((number) => expect.closeTo(number, 9)))
  expect(road.geometry).toEqual({ type: 'LineString', coordinates })
})

test('a track survives a failed submit, another tool and the end of the page', async () => {
  const map = await openTestMap([roads])
  const devices = device(corner)
  const collector = await begin(map, devices, OVCollectorType.LINE_GPS_PATH)
  await collector.addGPSPoint()
  await collector.addGPSPoint()
  const { apply } = map.session.data
  // The write fails once and then works again. The rejected submit must leave the two positions in
  // their track.
  map.session.data.apply = () => Promise.reject(new Error('No room'))
  await expect(collector.submit()).rejects.toThrow('No room')
  map.session.data.apply = apply
  await editorOf(map.session).setAction(8)
  // This call uses up the third place of the device, and the undo follows. The track still counts
  // two positions, and the resumed walk goes on with the fourth place.
  await collector.addGPSPoint()
  await collector.undo()

  const restarted = await openTestMap([roads])
  const again = createOCollector(restarted.session, devices)
  const [track, ...others] = await again.getUnfinishedTracks()
  expect(others).toEqual([])
  expect(track).toMatchObject({
    mode: OVCollectorType.LINE_GPS_PATH,
    path: fieldPath,
    dataset: 'Roads',
    count: 2,
  })
  expect(await again.resumeTrack(track.id)).toMatchObject({ path: layerPath })
  // Choosing the same layer and mode after a track was taken up must go on with it and not begin
  // an empty one.
  await again.setDataset({ layerPath })
  await again.startCollect(track.mode)
  await again.addGPSPoint()
  expect(await again.submit()).toBe(true)
  const [road] = await restarted.objects('Roads')
  expect(road.geometry?.coordinates).toEqual([corner[0], corner[1], corner[3]])
  // Once the object is stored, its track is no longer offered.
  expect(await again.getUnfinishedTracks()).toEqual([])
})

test.each(['dataset', 'datasource'])(
  'a walk that nobody has stored yet outlives its %s, which looked empty',
  async (deleted) => {
    const map = await openTestMap([roads])
    const devices = device(corner)
    const collector = createOCollector(map.session, devices)
    // The values are given before the first position and have to come back with the track, since
    // nothing else holds them by the end.
    await collector.setDataset({ layerPath, values: { floor: 'F1' } })
    await collector.startCollect(LINE_GPS_PATH)
    for (const _ of corner) await collector.addGPSPoint()
    const { data } = map.session
    // The map goes first, then the dataset or, once it is closed, the whole datasource. The new
    // map has no layer for the walk either.
    map.session.replace(null)
    if (deleted === 'dataset') await data.deleteDataset(fieldPath, 'Roads')
    await map.session.closeDatasource('Field')
    if (deleted === 'datasource') await data.deleteDatasource(fieldPath)
    map.session.replace(newMap('Harbour'))
    const [track] = await collector.getUnfinishedTracks()
    await collector.resumeTrack(track!.id)
    // Dataset or datasource must be made again for this, under the old name, as the next lines
    // read `Roads` from it.
    expect(await collector.submit()).toBe(true)
    const [road] = await map.objects('Roads')
    expect(road!.geometry?.coordinates).toEqual(corner)
    expect(road!.values).toEqual({ floor: 'F1' })
  },
)

test('a damaged track that cannot go keeps no other one back', async () => {
  const map = await openTestMap([roads])
  const devices = device(corner)
  const collector = await begin(map, devices, LINE_GPS_PATH)
  await collector.addGPSPoint()
  await collector.addGPSPoint()
  // A new session over the same data, as after a restart, but without any map.
  const again = createOCollector(createSession(map.session.data), devices)
  const [{ id }] = await again.getUnfinishedTracks()
  // A track's id is the path of its file, so this puts an unreadable neighbour into the same
  // folder.
  await devices.files.write(id.replace(/[^/]+$/, '0.track'), 'damaged')
  // Clearing the damaged file away fails as well, and the good track must be listed all the same.
  vi.spyOn(devices.files, 'remove').mockRejectedValue(new Error('busy'))
  expect(await again.getUnfinishedTracks()).toMatchObject([{ id, count: 2 }])
})

/** A region as an hourglass: what is stored has another outline than what was drawn. */
const hourglass: Line = [
  [0, 0],
  [0.01, 0.01],
  [0.01, 0],
  [0, 0.01],
]

test.each([
  ['a point', DatasetType.POINT, OVCollectorType.POINT_HAND, false],
  ['a line', DatasetType.LINE, OVCollectorType.LINE_HAND_POINT, false],
  ['a region', DatasetType.REGION, OVCollectorType.REGION_HAND_POINT, true],
])('%s is offered again only when the page died before it was stored', async (_, type, mode, crossed) => {
  const map = await openTestMap([{ name: 'Roads', type }])
  const devices = device(corner)
  const { data } = map.session
  const { apply } = data
  const collector = await begin(map, devices, mode)
  await map.tap(...hourglass)
  // The first and third side of the hourglass cross at (0.005, 0.005). That matters for a region
  // only: a line with the same corners is not called crossed.
  expect(await collector.isCrossed()).toBe(crossed)
  const left: number[] = []
  // Counts what a page that starts at this very moment would be offered.
  const count = async () =>
    left.push((await createOCollector(createSession(data), devices).getUnfinishedTracks()).length)
  // Looks in right before and right after the write. At the second look `submit` has no answer yet
  // and cannot have cleared up on the strength of it. So the new collector has to find out by
  // itself that the object is stored, even though a crossed region is stored with another outline.
  data.apply = async (...changes) => {
    await count()
    const ids = await apply.apply(data, changes)
    await count()
    return ids
  }
  expect(await collector.submit()).toBe(true)
  expect(left).toEqual([1, 0])
})

test('each position taken for a point becomes one, also after the page died, and undo takes back the last', async () => {
  const map = await openTestMap([{ name: 'Roads', type: DatasetType.POINT }])
  const devices = device(corner)
  const collector = await begin(map, devices, OVCollectorType.POINT_GPS)
  for (const _ of corner) await collector.addGPSPoint()
  // In this mode four positions are four points, not one that moves.
  expect(map.overlays.get('collection')).toHaveLength(4)
  await collector.undo()

  const later = await openTestMap([{ name: 'Roads', type: DatasetType.POINT }])
  const again = createOCollector(later.session, devices)
  const [track] = await again.getUnfinishedTracks()
  await again.resumeTrack(track.id)
  // One submit stores the three points that are left, yet each is a step of its own: the single
  // undo below takes away just the third.
  expect(await again.submit()).toBe(true)
  const places = async () => (await later.objects('Roads')).map(({ geometry }) => geometry?.coordinates)
  expect(await places()).toEqual(corner.slice(0, 3))
  await later.session.history.undo()
  expect(await places()).toEqual(corner.slice(0, 2))
})

test('objects get their values in the write that stores them; what a field refuses is named before', async () => {
  const map = await openTestMap([{ name: 'Trees', type: DatasetType.POINT }])
  const ref = { path: fieldPath, dataset: 'Trees' }
  await map.session.data.addField(ref, plainField('SPECIES', FieldType.TEXT))
  await map.session.data.addField(ref, plainField('HEIGHT', FieldType.INT32))
  const collector = createOCollector(map.session, device(corner))
  await collector.setDataset({ layerPath: 'Trees@Field' })
  // One value that fits, one that is no number for a number field, and one for a field that
  // doesn't exist.
  const fields = [
    { name: 'SPECIES', value: 'oak' },
    { name: 'HEIGHT', value: 'tall' },
    { name: 'AGE', value: '3' },
  ]
  // The answer names what was refused. The value that fits is kept for the objects to come.
  expect(await collector.setFieldValues(fields)).toEqual(['HEIGHT', 'AGE'])
  await collector.startCollect(OVCollectorType.POINT_GPS)
  // Makes a second write fail, so the values have to go along when the object is stored.
  map.session.data.setValues = () => Promise.reject(new Error('One write is enough'))
  await collector.addGPSPoint()
  await collector.submit()
  expect(await map.objects('Trees')).toMatchObject([{ values: { SPECIES: 'oak', HEIGHT: null } }])
})

test('leaving the tool keeps an unfinished track; cancel drops only the next one, begun in the same moment', async () => {
  // Only the date stands still, timers run on. Both tracks thus begin in the same millisecond and
  // must be told apart by something other than the time.
  vi.useFakeTimers({ toFake: ['Date'] })
  const map = await openTestMap([roads])
  const collector = await begin(map, device(corner), OVCollectorType.LINE_GPS_POINT)
  await collector.addGPSPoint()
  await collector.stopCollect()
  await editorOf(map.session).setAction(1)
  expect(await collector.getUnfinishedTracks()).toHaveLength(1)
  // The drawing leaves the map although its track stays on the device.
  expect(map.overlays.has('collection')).toBe(false)

  await collector.startCollect(OVCollectorType.LINE_GPS_POINT)
  await collector.addGPSPoint()
  await collector.stopCollect()
  await collector.cancel()
  // What is left is the first track. Had the second start gone on with it, `cancel` would have
  // removed it.
  expect(await collector.getUnfinishedTracks()).toHaveLength(1)
  expect(await collector.submit()).toBe(false)
})

// With 0 the track begins in the second mode. With 2 it exists already, and the change of mode has
// to reach the device without any further position.
test.each([0, 2])('a walk that followed %i single positions is taken up as a walk', async (before) => {
  const map = await openTestMap([roads])
  const devices = device(corner)
  const collector = await begin(map, devices, OVCollectorType.LINE_GPS_POINT)
  for (let n = 0; n < before; n++) await collector.addGPSPoint()
  await collector.startCollect(OVCollectorType.LINE_GPS_PATH)
  if (!before) await collector.addGPSPoint()
  const [track] = await createOCollector(map.session, devices).getUnfinishedTracks()
  // `before || 1` is the number of positions taken: the two single ones, or the one after the
  // change.
  expect(track).toMatchObject({ mode: OVCollectorType.LINE_GPS_PATH, count: before || 1 })
})

test.each([
  ['taps', OVCollectorType.LINE_HAND_POINT, (map: TestMap) => map.tap(corner[0], corner[2])],
  ['a stroke', OVCollectorType.LINE_HAND_PATH, (map: TestMap) => map.drag(corner[0], corner[2])],
])('a line drawn by %s outlives a look at other tools, another map and the page', async (_, mode, draw) => {
  const map = await openTestMap([roads])
  const devices = device(corner)
  const collector = await begin(map, devices, mode)
  await draw(map)
  await collector.stopCollect()
  // Nobody is collecting now, so this tap must not become a corner. The stored line below has two.
  await map.tap([0.009, 0.009])
  await collector.startCollect(mode)
  // A track that is being worked on is not offered as unfinished. It is offered again when another
  // map takes the place of this one.
  expect(await collector.getUnfinishedTracks()).toEqual([])
  map.session.replace(newMap('Another'))
  expect(await collector.getUnfinishedTracks()).toHaveLength(1)

  const restarted = await openTestMap([roads])
  // The view is moved away first, to show that resuming brings it back to the end of the line.
  restarted.session.view!.moveTo({ center: [5, 5] })
  const again = createOCollector(restarted.session, devices)
  const [track] = await again.getUnfinishedTracks()
  await again.resumeTrack(track.id)
  expect(restarted.session.view!.center()).toEqual(corner[2])
  expect(await again.submit()).toBe(true)
  const [road] = await restarted.objects('Roads')
  expect(road.geometry?.coordinates).toEqual([corner[0], corner[2]])
  // The tool is still in hand after the submit, so drawing begins a new object at once. Cancelling
  // that one leaves no track.
  await draw(restarted)
  await again.cancel()
  expect(await createOCollector(restarted.session, devices).getUnfinishedTracks()).toEqual([])
})

test('a position that comes after the object was stored begins no other one', async () => {
  const map = await openTestMap([roads])
  const devices = device(corner)
  const collector = await begin(map, devices, OVCollectorType.LINE_GPS_PATH)
  await collector.addGPSPoint()
  await collector.addGPSPoint()
  const { current } = devices.position
  // The device now takes 30 ms to answer, long enough for the submit below to overtake it.
  devices.position.current = () => new Promise((resolve) => setTimeout(() => resolve(current()), 30))
  const late = collector.addGPSPoint()
  expect(await collector.submit()).toBe(true)
  // The late position is answered with false and draws nothing. Otherwise it would be the start of
  // a second line that nobody wanted.
  expect([await late, map.overlays.has('collection')]).toEqual([false, false])
})

/** Seconds since the start, degrees to the east (0.0001 are 11 m), and metres around the position. */
type Walk = [seconds: number, longitude: number, accuracy?: number, latitude?: number][]

/** Collects the positions of a walk and stores the object. */
async function walk(map: TestMap, mode: number, way: Walk): Promise<void> {
  // The clock begins at a fixed time, and the loop below sets it before each position. The
  // positions themselves all carry the time 0, so a gap between them shows in the clock alone.
  vi.useFakeTimers({ toFake: ['Date'], now: 1e12 })
  const devices = device(corner)
  const collector = await begin(map, devices, mode)
  for (const [seconds, longitude, accuracy = 3, latitude = 0] of way) {
    vi.setSystemTime(1e12 + seconds * 1000)
    devices.position.current = async () => ({ longitude, latitude, accuracy, time: 0 })
    await collector.addGPSPoint()
  }
  expect(await collector.submit()).toBe(true)
}

// In a walk, a position with an accuracy of 500 m is left out, and so is one that lies 5.5 km off
// after 2 seconds, also when it is the first. After 88 seconds and 100 m without a position the
// line is broken in two, for nobody knows the way between. A rest of ten minutes that ends 11 m
// further on breaks nothing.
test.each<[string, number, Walk, unknown]>([
  [
    'a rough position',
    LINE_GPS_PATH,
    [
      [0, 0],
      [2, 0.0001],
      [4, 0.0009, 500],
      [6, 0.0002],
    ],
    [[0, 0.0001, 0.0002]],
  ],
  [
    'a single position far away',
    LINE_GPS_PATH,
    [
      [0, 0],
      [2, 0.0001],
      [4, 0.05],
      [6, 0.0002],
    ],
    [[0, 0.0001, 0.0002]],
  ],
  [
    'a wrong start',
    LINE_GPS_PATH,
    [
      [0, 0.05],
      [2, 0],
      [4, 0.0001],
      [6, 0.0002],
    ],
    [[0, 0.0001, 0.0002]],
  ],
  [
    'a way without positions',
    LINE_GPS_PATH,
    [
      [0, 0],
      [2, 0.0001],
      [90, 0.001],
      [92, 0.0011],
    ],
    [
      [0, 0.0001],
      [0.001, 0.0011],
    ],
  ],
  [
    'a rest',
    LINE_GPS_PATH,
    [
      [0, 0],
      [2, 0.0001],
      [600, 0.0002],
    ],
    [[0, 0.0001, 0.0002]],
  ],
  [
    'a device that tells little',
    LINE_GPS_PATH,
    [
      [0, 0],
      [2, 0.0001],
      [62, 0.001],
      [122, 0.002],
      [182, 0.003],
    ],
    [
      [0, 0.0001],
      [0.001, 0.002, 0.003],
    ],
  ],
  [
    'corners one by one',
    LINE_GPS_POINT,
    [
      [0, 0],
      [600, 0.05],
      [602, 0.09],
    ],
    [[0, 0.05, 0.09]],
  ],
])('%s leaves no false line', async (_, mode, way, parts) => {
  // Two more cases of the table: when a device answers once a minute, the first gap breaks the
  // line, but the following ones are its usual pace and don't. Corners taken one by one are meant
  // as they are, so 4.4 km within 2 seconds stay.
  const map = await openTestMap([roads])
  await walk(map, mode, way)
  const [{ geometry }] = await map.objects('Roads')
  // An unbroken walk is a `LineString`, a broken one has a list of lines. Both are brought to a
  // list here, and as the latitude is always 0, longitudes are enough to compare.
  const lines = (geometry?.type === 'LineString' ? [geometry.coordinates] : geometry?.coordinates) as Line[]
  expect(lines.map((line) => line.map(([x]) => x))).toEqual(parts)
})

test('the border of a region stays one, also where its way is unknown', async () => {
  const map = await openTestMap([{ name: 'Roads', type: DatasetType.REGION }])
  // The same gap of 88 seconds that breaks a line. A border in two pieces would enclose nothing,
  // so it is joined across the gap.
  await walk(map, OVCollectorType.REGION_GPS_PATH, [
    [0, 0],
    [2, 0.0001],
    [90, 0.001, 3, 0.001],
    [92, 0.0009, 3, 0.0012],
  ])
  const [{ geometry }] = await map.objects('Roads')
  expect(geometry?.type).toBe('Polygon')
})

test('a single position that is too rough waits for a yes, and the report says why', async () => {
  const map = await openTestMap([roads])
  const devices = device(corner)
  const collector = await begin(map, devices, LINE_GPS_POINT)
  await collector.addGPSPoint()
  devices.position.current = async () => ({ longitude: 1, latitude: 1, accuracy: 480, time: 0 })
  // The error carries the accuracy, so that whoever asks the user can name it. Nothing is added:
  // the report still counts one position and shows the good one as the last.
  await expect(collector.addGPSPoint()).rejects.toMatchObject({ code: 'inexact', accuracy: 480 })
  expect(await collector.getPositionReport()).toMatchObject({
    count: 1,
    trouble: 'inexact',
    last: { accuracy: 3 },
  })
  // Takes the position that was just refused, without asking the device again. It can be taken
  // once, so the second call finds none waiting.
  expect(await collector.addInexactPoint()).toBe(true)
  expect(await collector.addInexactPoint()).toBe(false)
  expect(await collector.getPositionReport()).toMatchObject({ count: 2, last: { accuracy: 480 } })
})

test('a walk goes on while the files are silent, says so, and is whole once they answer', async () => {
  const map = await openTestMap([roads])
  const devices = device(corner)
  const collector = await begin(map, devices, LINE_GPS_PATH)
  const { files } = devices
  const { append } = files
  let answer = () => {}
  const silence = new Promise<void>((resolve) => {
    answer = resolve
  })
  // Each write waits for the same promise and is then done by the real `append`, which needs
  // `files` as its `this`.
  files.append = (path, text) => silence.then(() => append.call(files, path, text))
  const first = collector.addGPSPoint()
  // The position counts as soon as it is taken, while its write still hangs. Awaiting `first` here
  // would never end, because `answer` is called further down.
  await vi.waitFor(async () => expect(await collector.getPositionReport()).toMatchObject({ count: 1 }))
  const second = collector.addGPSPoint()
  await vi.waitFor(async () => expect(await collector.getPositionReport()).toMatchObject({ count: 2 }))
  // Tells since when the device lags behind the walk. It goes away when the last write is through.
  expect((await collector.getPositionReport()).behindSince).toBeGreaterThan(0)
  answer()
  await Promise.all([first, second])
  expect((await collector.getPositionReport()).behindSince).toBeUndefined()
  // Read back from the files by another collector: both positions arrived.
  const later = createOCollector((await openTestMap([roads])).session, devices)
  expect(await later.getUnfinishedTracks()).toMatchObject([{ count: 2 }])
})

test('a layer that was made for a collection stays with its first object, drawn or stored', async () => {
  // This layer has no objects either, but it was not made for a collection and must stay.
  const map = await openTestMap([{ name: 'Empty', type: DatasetType.POINT }])
  const collector = createOCollector(map.session, device(corner))
  const names = () => map.session.document?.layers.map(({ name }) => name)
  // Takes the place of the outer `begin`, because here the dataset doesn't exist yet and is made
  // on the way.
  const begin = async (datasetName: string) => {
    await collector.setDataset({ datasourceName: 'Survey', datasetName, datasetType: DatasetType.POINT })
    await collector.startCollect(OVCollectorType.POINT_HAND)
  }
  await begin('stored')
  await map.tap([0, 0])
  await collector.submit()
  await begin('drawn')
  await map.tap([0, 0])
  // Changing the dataset leaves the point in `drawn` unsubmitted. Its track still needs the layer,
  // so that one is not spare.
  await begin('looked_at')
  expect(await collector.dropSpareLayers()).toEqual(['looked_at@Survey'])
  // Three layers and an object: no step is left of what has gone.
  expect(map.session.history.count).toBe(4)
  expect(names()).toEqual(['drawn@Survey', 'stored@Survey', 'Empty@Field'])
  expect(map.session.modified).toBe(true)
})

test('datasource, dataset and layer are made on the fly, each once', async () => {
  const map = await openTestMap([])
  const collector = createOCollector(map.session, device(corner))
  const target = {
    datasourcePath: '/Quorvi/User/Customer/Data/Datasource/',
    datasourceName: 'Survey1_collection',
    datasetName: 'marker_7',
    datasetType: DatasetType.POINT,
    style: '{"MarkerStyle":7}',
  }
  const layer = await collector.setDataset(target)
  expect(layer).toMatchObject({ name: 'marker_7@Survey1_collection', type: DatasetType.POINT })
  // Asking again finds what is there: the same answer, and still one layer in the map.
  expect(await collector.setDataset(target)).toEqual(layer)
  expect(map.session.document?.layers).toMatchObject([{ style: { marker: { symbol: 7 } } }])
  // The dataset is named after the symbol, whatever is collected with it.
  const lines = await collector.setDataset({ ...target, datasetType: DatasetType.LINE })
  // A dataset holds one type of geometry. The name is taken by the points, so the lines get it
  // with a number added.
  expect(lines).toMatchObject({ name: 'marker_7_1@Survey1_collection', type: DatasetType.LINE })

  await collector.setDataset(target)
  await collector.startCollect(OVCollectorType.POINT_HAND)
  // By hand a point is moved, not multiplied: the second tap replaces the first, and (0.003,
  // 0.004) is stored.
  await map.tap([0.001, 0.002], [0.003, 0.004])
  expect(await collector.submit()).toBe(true)
  // No new start is needed after a submit, the mode stays on.
  await map.tap([0.005, 0.006])
  expect(await collector.submit()).toBe(true)
  const path = `${target.datasourcePath}Survey1_collection.pqb`
  // Three ids are asked for and two objects come back, which shows that the first tap was not
  // stored as well.
  const stored = await map.session.data.features({ path, dataset: 'marker_7' }, [1, 2, 3])
  expect(stored.map(({ geometry }) => geometry?.coordinates)).toEqual([
    [0.003, 0.004],
    [0.005, 0.006],
  ])
})

test('on a plan that nobody has placed, a new layer takes its numbers, and no position of the device', async () => {
  const map = await openTestMap([{ name: 'Wells', type: DatasetType.POINT }])
  const { session } = map
  const devices = device(corner)
  // A plane with coordinates of its own and no known position on the earth.
  const plan = localPlane([60, 40])
  const target = { datasourceName: 'Survey', datasetName: 'Trees', datasetType: DatasetType.POINT }
  const collector = createOCollector(session, devices)
  // Makes `Trees` while the map still has its first coordinate system. That is why the name is
  // taken further down.
  await collector.setDataset(target)
  session.change((document) => ({ ...document, crs: plan }))
  await collector.setDataset({ layerPath: 'Wells@Field' })
  // `Wells` has places on the earth, and a tap on the plan cannot be converted to one. This is
  // refused at the start, before anything is drawn.
  await expect(collector.startCollect(OVCollectorType.POINT_HAND)).rejects.toMatchObject({ name: 'Unplaced' })
  const { path } = await collector.setDataset(target)
  // The existing `Trees` doesn't fit the plan, so the same target now leads to a new dataset that
  // takes the plan's own numbers.
  expect(path).toBe('Trees_1@Survey')
  await collector.startCollect(OVCollectorType.POINT_GPS)
  // The mode can be started, but a position in degrees has no place on the plan.
  await expect(collector.addGPSPoint()).rejects.toMatchObject({ name: 'Unplaced' })
  await collector.startCollect(OVCollectorType.POINT_HAND)
  await map.tap([62.5, 40.25])

  // The page dies, and meanwhile somebody says in which system the plan lies.
  const again = createOCollector(session, devices)
  // The new map has a real coordinate system. The track must still be read in the system it was
  // drawn in: 62.5 and 40.25 are stored as tapped, not converted.
  session.replace({ ...newMap('Site'), crs: webMercator })
  const [track] = await again.getUnfinishedTracks()
  await again.resumeTrack(track.id)
  await again.submit()
  const trees = { path: session.path('Survey')!, dataset: 'Trees_1' }
  expect((await session.data.features(trees, [1]))[0].geometry?.coordinates).toEqual([62.5, 40.25])
})
