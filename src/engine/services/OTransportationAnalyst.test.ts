/*
 * Checks route finding and pipe tracing on a tiny network held in memory. Each test calls town(),
 * which stores five lines as a dataset, builds the network "town" from them in the same
 * datasource, and returns the map with an analyst on its session. A test then loads the network,
 * taps places and compares the edge keys and metres that come back. Loading comes before tapping,
 * because a tap without a loaded network throws.
 */
import { expect, test } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { plainField } from '../data/plainField'
import { fieldPath, openTestMap, type TestMap } from '../edit/testMap'
import { unknownSystem } from '../geometry/crs'
import type { Geometry, Line, Position } from '../geometry/types'
import { nodeDataset } from '../roads/networkNodes'
import { openDatasetNetwork } from '../roads/openDatasetNetwork'
import { datasetMoved } from '../session/lastingRef'
import { createSideWork } from '../worker/sideWork'
import { createNetworkOperations } from './networks'
import { createOFacilityAnalyst } from './OFacilityAnalyst'
import { createOTransportationAnalyst } from './OTransportationAnalyst'

/** A square of 100 m in metres of nobody knows where, whose side from C to D takes 150 m, and a road far from it. */
const [a, b, c, d, e, f] = [
  [0, 0],
  [100, 0],
  [100, 100],
  [0, 100],
  [900, 0],
  [990, 0],
] as Line
/**
 * Edge keys follow this order from 1: a–b is 1, b–c is 2, a–d is 3, c–d is 4, e–f is 5. The
 * direction of drawing counts too, for one-way roads and for tracing up and down. The bend of c–d
 * lies 75 m from either end, which gives its 150 m.
 */
const lines = [
  [a, b],
  [b, c],
  [a, d],
  [c, [50, 100 + Math.sqrt(75 ** 2 - 50 ** 2)], d],
  [e, f],
] as Line[]
const file = '/Quorvi/User/Customer/Data/Datasource/town.onm'
const source = { alias: 'Field', server: fieldPath, engineType: 219 }
const setting = { networkDataset: 'town', tolerance: 89 }

/**
 * The map, the network builder and the analysts get the same files and side work through "more",
 * so an analyst finds what the builder has written.
 */
async function town() {
  const objects = lines.map((coordinates): Geometry => ({ type: 'LineString', coordinates }))
  const map = await openTestMap([{ name: 'Roads', type: DatasetType.LINE, crs: unknownSystem, objects }])
  const files = new DeviceFiles(memoryStore()) as unknown as FileService
  const more = [files, createSideWork(map.session.data, files, map.startSideWorker)] as const
  await createNetworkOperations(map.session, ...more).buildOutdoorNetwork({
    ...{ sourceDatasourceName: 'Field', sourceDatasetName: 'Roads', datasourceName: 'Field' },
    filePath: file,
  })
  return { map, files, more, analyst: createOTransportationAnalyst(map.session, ...more) }
}
/**
 * Tools take screen points, so a place on the map is turned into one here, and the analyst turns
 * it back.
 */
const on = ({ session }: TestMap, place: Position) => session.view!.toScreen(place)
const texts = ({ overlays }: TestMap) => overlays.get('stations')?.map(({ text }) => text)

test('ways lead through tapped stations, around barriers, and in the best order', async () => {
  const { map, analyst } = await town()
  expect(await analyst.load(source, setting)).toEqual({ result: true, layerInfo: { path: 'town@Field' } })
  expect(map.session.document!.layers.map(({ name }) => name)).toEqual(['town@Field'])
  expect(map.session.modified).toBe(false)

  // Someone who taps beside the road means it; a tap far from all roads means none.
  for (const place of [[-3, 0], c, b]) await analyst.addNode(on(map, place), 'Node')
  // The nearest road is more than 500 m away and the tolerance is 89, so no mark is added and the
  // next search still has three stations.
  expect(await analyst.addNode(on(map, [500, 500]), 'Node')).toBe(false)
  // Stations are visited as tapped: a to c takes 200 m and back to b another 100. The tap at -3
  // has landed on node a, or the sum would differ.
  expect((await analyst.findPath()).length).toBeCloseTo(300)
  expect(map.overlays.get('path')).toHaveLength(2)
  // No end is set, so the order is free after the first station: a, b, c takes 200 m. Marks and
  // their numbers then follow the visited order, not the tapped one.
  expect((await analyst.findTSPPath()).length).toBeCloseTo(200)
  expect(map.overlays.get('stations')!.map(({ geometry }) => geometry.coordinates)).toEqual([a, b, c])
  expect(texts(map)).toEqual(['1 Node', '2 Node', '3 Node'])

  // Takes away b, the last mark. Any change of the marks also empties the drawn path, as it no
  // longer fits them.
  await analyst.undo()
  expect(map.overlays.get('path')).toBeUndefined()
  expect(await analyst.findPath()).toMatchObject({ edges: [1, 2], length: 200 })
  // With b closed the way leads over d: 100 + 150 = 250 m. Barriers share the steps with the
  // stations, so undo and redo reach them as well.
  await analyst.addBarrierNode(on(map, b), 'Barrier Node')
  expect((await analyst.findPath()).length).toBeCloseTo(250)
  await analyst.undo()
  expect((await analyst.findPath()).length).toBeCloseTo(200)
  await analyst.redo()
  // Barriers are drawn first and carry no number, so counting starts at the first station.
  expect(texts(map)).toEqual(['Barrier Node', '1 Node', '2 Node'])

  await analyst.clear()
  await analyst.setStartPoint(on(map, a), 'Start')
  // A single station has no pair to connect, which gives an empty path and no error.
  expect((await analyst.findPath()).edges).toEqual([])
  // No road joins the square to e–f, so this search finds nothing either.
  await analyst.setEndPoint(on(map, e), 'End')
  expect((await analyst.findPath()).edges).toEqual([])
  // Both ends on one road.
  await analyst.setEndPoint(on(map, [40, 0]), 'End')
  // The newest end replaces the one at e. The length covers just the 40 m between the two places,
  // though the key stands for the whole edge.
  expect(await analyst.findPath()).toMatchObject({ edges: [1], length: 40 })
})

test('a network is there also where the open map uses its alias for other data', async () => {
  const { map, analyst } = await town()
  const { session } = map
  // The alias must be free before another file can take it. The load below then has to open the
  // network's file under the next alias, Field_1.
  await session.closeDatasource('Field')
  await session.data.createDatasource('/Other.pqb')
  await session.openDatasource('Field', '/Other.pqb')
  const { layerInfo } = await analyst.load(source, setting)
  expect([layerInfo.path, session.path('Field_1')]).toEqual(['town@Field_1', fieldPath])
})

test('a network whose file is gone, or a plain dataset of lines, does no harm', async () => {
  const { map, files, analyst } = await town()
  const open = map.session.document
  await expect(analyst.load(source, { ...setting, networkDataset: 'Roads' })).rejects.toMatchObject({
    name: 'WrongKind',
  })
  // The load fails before it replaces the map, so the very same document stays open.
  expect(map.session.document).toBe(open)
  // From here on the ways can come only from the dataset itself.
  await files.remove(file)
  await analyst.load(source, setting)
  for (const place of [a, c]) await analyst.addNode(on(map, place))
  expect((await analyst.findPath()).length).toBeCloseTo(200)
})

test('whoever gives a road another weight, or makes it one-way, gets other ways, told in true metres', async () => {
  const { map, analyst } = await town()
  const ref = { path: fieldPath, dataset: 'town' }
  // Loads anew for each search, so that changed values count and stations of the search before are
  // gone.
  const wayFrom = async (...ends: Position[]) => {
    await analyst.load(source, setting)
    for (const end of ends) await analyst.addNode(on(map, end))
    return analyst.findPath()
  }
  expect(await wayFrom(a, c)).toMatchObject({ edges: [1, 2], length: 200 })
  // Over b the cost is now 900 + 100, over d 100 + 150. The length told stays in metres whatever
  // the weights are.
  await map.session.data.setValues(ref, 1, { ovLength: 900 })
  const around = await wayFrom(a, c)
  expect(around).toMatchObject({ edges: [3, 4] })
  expect(around.length).toBeCloseTo(250)
  // Cheaper than its length: still found, though it leads away from the goal at first.
  await map.session.data.setValues(ref, [3, 4], { ovLength: 1 })
  // Over d and c the cost is 1 + 1 + 100 = 102, against 900 for the direct edge.
  expect((await wayFrom(a, b)).edges).toEqual([3, 4, 2])
  // Edge 2 is drawn from b to c and may now be used only that way, so c to b is closed and the
  // dear edge 1 remains.
  await map.session.data.setValues(ref, 2, { oneway: 1 })
  expect((await wayFrom(a, b)).edges).toEqual([1])
})

test('a way is the best one by the field that is named as its weight', async () => {
  const { map, analyst, more } = await town()
  const ref = { path: fieldPath, dataset: 'town' }
  await map.session.data.addField(ref, plainField('Minutes', FieldType.DOUBLE))
  await map.session.data.setValues(ref, [1, 2], { Minutes: 9 })
  await map.session.data.setValues(ref, [3, 4], { Minutes: 2 })
  await analyst.load(source, setting)
  for (const end of [a, c]) await analyst.addNode(on(map, end))
  expect(await analyst.findPath({ weightName: 'length' })).toMatchObject({ edges: [1, 2], length: 200 })
  // Over b it takes 9 + 9 minutes, over d 2 + 2, so the longer way wins. The field is found
  // whatever the case of its name.
  expect(await analyst.findPath({ weightName: 'minutes' })).toMatchObject({ edges: [3, 4] })
  const pipes = createOFacilityAnalyst(map.session, ...more)
  await pipes.load(source, setting)
  const [start, end] = [await pipes.setStartPoint(on(map, a)), await pipes.setEndPoint(on(map, c))]
  expect(await pipes.findPathFromNodes(start, end, 'Minutes')).toMatchObject({ edges: [3, 4] })
  // A name that cannot serve as a weight makes the search fail and is told in the message, instead
  // of another weight being used silently.
  await expect(analyst.findPath({ weightName: 'roadName' })).rejects.toThrow('roadName')

  await map.session.data.renameDataset(ref, 'streets')
  // Both analysts hold a reference that follows this notice, so they read the weights under the
  // new name without loading again.
  datasetMoved(map.session, { from: ref, to: { dataset: 'streets' } })
  expect(await analyst.findPath({ weightName: 'minutes' })).toMatchObject({ edges: [3, 4] })
  expect(await pipes.findPathFromNodes(start, end, 'Minutes')).toMatchObject({ edges: [3, 4] })
})

test('pipes that hang together are found from one of their nodes', async () => {
  const { map, more } = await town()
  const analyst = createOFacilityAnalyst(map.session, ...more)
  await analyst.load(source, setting)
  const [start, end] = [await analyst.setStartPoint(on(map, e)), await analyst.setEndPoint(on(map, f))]
  expect(await analyst.findPathFromNodes()).toMatchObject({ edges: [5], length: 90 })
  // Node 1 belongs to the square, which no pipe joins to e.
  expect(await analyst.findPathFromNodes(start, 1)).toEqual({ edges: [], length: 0 })
  expect(await analyst.findConnectedEdgesFromNodes([end])).toEqual({ edges: [5] })
  expect(await analyst.findConnectedEdgesFromNodes([1])).toEqual({ edges: [1, 2, 3, 4] })
  const [first, last] = [await analyst.setStartPoint(on(map, a)), await analyst.setStartPoint(on(map, c))]
  // Up means against the drawing: b–c ends in c and a–b ends in b. Down from c there is only c–d,
  // since a–d also ends in d. Nothing ends in a.
  expect(await analyst.traceUpFromNode(last)).toEqual({ edges: [1, 2] })
  expect(await analyst.traceDownFromNode(last)).toEqual({ edges: [4] })
  expect(await analyst.traceUpFromNode(first)).toEqual({ edges: [] })
})

test('nodes on the map have the numbers by which the network knows them, also after a pipe has gone', async () => {
  const { map, files, more } = await town()
  const analyst = createOFacilityAnalyst(map.session, ...more)
  const ref = { path: fieldPath, dataset: 'town' }
  // Writes the nodes as town_Node while the network is still whole, which settles their numbers
  // before edge 1 goes.
  await nodeDataset(map.session, ref, await openDatasetNetwork(map.session, ...more, ref))
  const [before] = await map.session.data.features(ref, [1])
  // A change without an "after" deletes the object. With the network file gone too, the load must
  // work from the edges that are left.
  await map.session.data.apply(fieldPath, [{ dataset: 'town', id: 1, before: before!, after: null }])
  await files.remove(file)
  await analyst.load(source, setting)
  const node = await analyst.setStartPoint(on(map, c))
  // Node numbers start at 1 and rows at 0, hence the shift by one.
  expect((await map.objects('town_Node'))[node - 1]!.geometry).toEqual({ type: 'Point', coordinates: c })
  expect(await analyst.traceUpFromNode(node)).toEqual({ edges: [2] })
})
