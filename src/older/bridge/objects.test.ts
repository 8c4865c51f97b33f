/*
 * Drives the older classes against the real object operations on a small test map, with no fake
 * between them. Before each test a new map is opened and its operations are provided as "Objects",
 * which the classes look up at each call. The tests walk from object to object as callers do, from
 * the map view or the workspace to layers, datasets and records. They then compare the answers
 * with the session's document, the stored objects or the overlays on the map.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { GeoStyle } from '@/bridge/GeoStyle'
import { provide } from '@/bridge/registry'
import { DatasetType } from '@/engine/codes/DatasetType'
import { EngineType } from '@/engine/codes/EngineType'
import { FieldType } from '@/engine/codes/FieldType'
import { Collector } from '@/engine/collect/Collector'
import { plainField } from '@/engine/data/plainField'
import { fieldPath, openTestMap, type TestMap } from '@/engine/edit/testMap'
import { wgs84 } from '@/engine/geometry/crs'
import { createDisplayOperations } from '@/engine/services/display'
import { createLayerOperations } from '@/engine/services/layers'
import { createODatasource } from '@/engine/services/ODatasource'
import { createRoadCollecting } from '@/engine/services/roadCollecting'
import { createWorkspaceOperations } from '@/engine/services/workspace'
import { createSideWork } from '@/engine/worker/sideWork'
import { createObjects, objectOperations } from '@/older/engine/objects/createObjects'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import {
  DatasetVectorInfo,
  heldStyle,
  LegacyPoint,
  MapView,
  OverlayAnalyst,
  OverlayAnalystParameter,
  readStyle,
  ThemeUnique,
  ThemeUniqueItem,
  TransportationAnalyst,
  TransportationAnalystParameter,
  TransportationAnalystSetting,
  Workspace,
} from './classes'
import type { ClassTable } from './makeClasses'
import { tables } from './tables'

/**
 * The first corner is repeated at the end, as GeoJSON asks of a closed ring.
 */
const square = (from: number, to: number) => ({
  type: 'Polygon' as const,
  coordinates: [
    [
      [from, from],
      [to, from],
      [to, to],
      [from, to],
      [from, from],
    ],
  ],
})

let map: TestMap
/**
 * Kept for the last test, which looks up the engine's method names in it.
 */
let operations: ReturnType<typeof objectOperations>

beforeEach(async () => {
  // The objects get their ids in this order: 1 is the parcel "A" and 2 is "B". Parcels is the
  // dataset at index 0 and the one that the layer shows.
  map = await openTestMap([
    {
      name: 'Parcels',
      type: DatasetType.REGION,
      fields: [plainField('Name', FieldType.TEXT)],
      objects: [
        { geometry: square(0, 0.01), values: { Name: 'A' } },
        { geometry: square(0.02, 0.03), values: { Name: 'B' } },
      ],
    },
    { name: 'Wells', type: DatasetType.POINT },
  ])
  const { session } = map
  // This alias is the second half of names such as "Parcels@Field", by which the tests find
  // layers.
  const datasources = [{ alias: 'Field', server: fieldPath, engineType: EngineType.PQB }]
  session.change((document) => ({ ...document, datasources }))
  const files = new DeviceFiles(memoryStore()) as unknown as FileService
  const collector = new Collector(session, { position: {} as never, files })
  const services = {
    OMap: {
      ...createWorkspaceOperations(session, files),
      ...createDisplayOperations(session),
      ...createLayerOperations(session),
      ...createRoadCollecting(session, collector, files),
    },
    ODatasource: createODatasource(session),
  }
  const sideWork = createSideWork(session.data, files, map.startSideWorker)
  operations = objectOperations(createObjects(session, services as never, files, sideWork))
  // Comes last, as the operations need the finished session. The classes are imported only once,
  // yet reach this test's map, because they ask for the service anew with each call.
  provide('Objects', operations)
})

/** As pages come to it: by the map view on the screen. */
async function openedMap() {
  // Nothing is created in the engine here: the object is made by hand around the id of the view
  // that is already open.
  const view = Object.assign(new MapView(), { _OVMapViewId: map.session.view!.id })
  // A failed operation answers undefined, so a broken step shows up as a TypeError at the next
  // one.
  return (await (await view.getMapControl())!.getMap())!
}
const field = async () => (await (await new Workspace().createObj())!.getDatasource('Field'))!

test('what callers hold is what the map shows', async () => {
  const open = await openedMap()
  const layer = (await open.getLayer(0))!
  expect((await open.getLayersByType())![0]).toMatchObject({ id: layer._OVLayerId, name: 'Parcels@Field' })
  await layer.setCaption('Plots')
  expect(map.session.document!.layers[0]!.caption).toBe('Plots')

  const selection = (await layer.getSelection())!
  // The first call answers the place in the selection, the second -1, because object 2 is already
  // in it. The awaits stand in one array but run one after the other.
  expect([await selection.add(2), await selection.add(2)]).toEqual([0, -1])
  const records = (await selection.toRecordset())!
  expect(await records.getFieldInfo()).toContainEqual({ name: 'Name', value: 'B' })
  await selection.add(1)
  const both = (await selection.toRecordset())!
  // The records follow the order of selecting, not that of the ids: 2 was added before 1, so the
  // last one is "A".
  await both.moveLast()
  expect(await both.getFieldInfo()).toContainEqual({ name: 'Name', value: 'A' })

  // `records` was taken while only object 2 was selected, so this is the shape of "B".
  const shape = (await records.getGeometry())!
  const style = new GeoStyle()
  style.setLineColor(255, 80, 0)
  // setStyle sends the id of the style alone, so a style without one would arrive as undefined.
  await shape.setStyle(await heldStyle(style))
  await (await open.getTrackingLayer())!.add(shape, '')
  // 255, 80 and 0 are FF, 50 and 00 in hexadecimal.
  expect(map.overlays.get('objects')).toMatchObject([{ style: { line: { color: '#FF5000' } } }])
})

test('what is renamed keeps its id and stays on the map; a name that is taken is refused', async () => {
  // The refused rename below is written to the log.
  vi.spyOn(console, 'error').mockReturnValue()
  const source = await field()
  const layer = (await (await openedMap()).getLayer('Parcels@Field'))!
  const dataset = (await source.getDataset('Parcels'))!
  await dataset.setName('Plots')
  // Index 0 still leads to the same id, so objects taken before the rename stay usable.
  expect((await source.getDataset(0))!._OVDatasetId).toBe(dataset._OVDatasetId)
  // Wells exists already. The refusal doesn't reach the caller, so it can only be seen by reading
  // the name again.
  await dataset.setName('Wells')
  expect(await dataset.getName()).toBe('Plots')
  const workspace = (await new Workspace().createObj())!
  await map.session.openDatasource('Other', fieldPath)
  // An alias that is in use is refused even if it is the datasource's own.
  expect(await workspace.renameDatasource('Field', 'Field')).toBe(false)
  expect(await workspace.renameDatasource('Field', 'Town')).toBe(true)
  expect(await workspace.getDatasourceAlias(0)).toBe('Town')
  // `source` was taken under the old alias and still stands for the same datasource.
  expect(await source.getAlias()).toBe('Town')
  expect(map.session.document!.layers[0]).toMatchObject({ dataset: 'Plots', alias: 'Town' })
  // No caption was set here, so the answer follows both renames.
  expect(await layer.getCaption()).toBe('Plots@Town')
})

test('ids of what is gone are refused, also when something of the same name has come since', async () => {
  // The spy is kept because the message of the failure is checked at the end.
  const errors = vi.spyOn(console, 'error').mockReturnValue()
  const open = await openedMap()
  const layer = (await open.getLayer('Parcels@Field'))!
  const dataset = (await layer.getDataset())!
  await open.removeLayer('Parcels@Field')
  // The new layer shows the same dataset, but `layer` still holds the id of the removed one and
  // must not slip over to it.
  await open.addLayer(dataset)
  expect(await layer.getCaption()).toBeUndefined()
  // The log names class and operation, which is all that tells a caller why undefined came back.
  expect(errors).toHaveBeenLastCalledWith(expect.stringContaining('Layer.getCaption'))
})

test('a filter that tries to be SQL finds nothing and does nothing', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const parcels = (await (await (await field()).getDataset('Parcels'))!.toDatasetVector())!
  const found = await parcels.query({ attributeFilter: "Name='B'" })
  expect(found!.geo.features.map(({ properties }) => properties.Name)).toEqual(['B'])
  // Undefined marks a refused filter. One that merely matched nothing would still be answered with
  // a result.
  expect(await parcels.query({ attributeFilter: '1=1; DROP TABLE Parcels' })).toBeUndefined()
  expect(await map.objects('Parcels')).toHaveLength(2)
})

test('an overlay goes into the dataset that was prepared for it, with the wanted fields', async () => {
  // Reaches from 0.005 to 0.015 and so shares the strip from 0.005 to 0.01 with parcel "A" alone;
  // "B" begins at 0.02.
  const zones = { geometry: square(0.005, 0.015), values: { ClassID: 7, Note: 'x' } }
  const fields = [plainField('ClassID', FieldType.INT32), plainField('Note', FieldType.TEXT)]
  const { data } = map.session
  await data.createDataset(fieldPath, { name: 'Zones', type: DatasetType.REGION, crs: wgs84, fields }, [
    zones,
  ])
  const source = await field()
  // The dataset for the result has to exist before the overlay runs, since the analyst is only
  // given its id.
  const info = await new DatasetVectorInfo().createObjByNameType('clip', DatasetType.REGION)
  const result = (await source.createDatasetVector(info!))!
  // Promise.all keeps the order of the names, so the first is the source and the second what is
  // laid over it.
  const [parcels, over] = await Promise.all(
    ['Parcels', 'Zones'].map(async (name) => (await (await source.getDataset(name))!.toDatasetVector())!),
  )
  const parameter = (await new OverlayAnalystParameter().createObj())!
  // Parcels has no field "Missing". It is passed over without spoiling the overlay, and "Note",
  // which nobody asks for below, is left out of the result.
  await parameter.setSourceRetainedFields(['Name', 'Missing'])
  await parameter.setOperationRetainedFields(['ClassID'])
  expect(await new OverlayAnalyst().intersect(parcels!, over!, result, parameter)).toBe(true)
  expect((await map.objects('clip')).map(({ values }) => values)).toEqual([{ Name: 'A', ClassID: 7 }])
  // The result already holds the object from the intersection. The caller gets undefined, and that
  // one object stays alone.
  expect(await new OverlayAnalyst().clip(parcels!, over!, result, parameter)).toBeUndefined()
  expect(await map.objects('clip')).toHaveLength(1)
})

test('the nodes of a network are touched on the map, and ways between points of the map are found', async () => {
  const { data } = map.session
  // An angle of three points on the negative side, away from the parcels.
  const corners = [
    [-0.01, -0.01],
    [-0.01, -0.005],
    [-0.005, -0.005],
  ]
  // Both roads contain the middle corner, so they meet there: two edges and three nodes.
  const roads = [corners.slice(0, 2), corners.slice(1)].map((coordinates) => ({
    geometry: { type: 'LineString' as const, coordinates },
    values: {},
  }))
  await data.createDataset(fieldPath, { name: 'Roads', type: DatasetType.Network, crs: wgs84 }, roads)
  const source = await field()
  const network = (await (await source.getDataset('Roads'))!.toDatasetVector())!
  const nodes = (await network.getChildDataset())!
  // Data change while the nodes are written down, and somebody else asks for them.
  const createDataset = data.createDataset.bind(data)
  let others: Promise<unknown> | undefined
  // Only the first write is held up; later ones run as usual.
  vi.spyOn(data, 'createDataset').mockImplementationOnce(async (...asked) => {
    map.session.dataChanged(fieldPath, 'Roads')
    // Not awaited here, because this request may itself be waiting for the write that is being
    // held up.
    others = nodes.getFieldInfos()
    // Gives the other request time to get going before the nodes are stored.
    await new Promise((resolve) => setTimeout(resolve, 50))
    return createDataset(...asked)
  })
  const records = (await nodes.getRecordset(false))!
  // Also fails if the write never happened, since `others` would then still be undefined.
  expect(await others).toHaveLength(2)
  await records.moveLast()
  expect(await records.getFieldInfo()).toContainEqual({ name: 'OvNodeID', value: 3 })
  const open = await openedMap()
  const layer = (await open.addLayer(nodes))!
  expect(await (await layer.getDataset())!.getName()).toBe('Roads')
  // They belong to the network, so nobody sees a dataset more.
  expect(await source.getDatasetCount()).toBe(3)
  // The third corner belongs to node 3. The touch below lands 3 pixels beside it, well within the
  // tolerance of 20.
  const { x, y } = map.session.view!.toScreen(corners[2]!)
  const hit = (await layer.hitTestEx((await new LegacyPoint().createObj(x + 3, y))!, 20))!
  // This operation answers the field names in capitals, while getFieldInfo keeps "OvNodeID".
  expect(await hit.recordset.getFieldInfosArray()).toEqual([expect.objectContaining({ OVNODEID: 3 })])

  const setting = (await new TransportationAnalystSetting().createObj())!
  // The order matters: the setting gets its network, the analyst gets the setting, and load comes
  // before any way is looked for.
  await setting.setNetworkDataset(network)
  const analyst = (await new TransportationAnalyst().createObj())!
  await analyst.setAnalystSetting(setting)
  expect(await analyst.load()).toBe(true)
  const parameter = (await new TransportationAnalystParameter().createObj())!
  // These x and y are the map coordinates of a corner and hide the screen position of the same
  // names above.
  await parameter.setPoints([corners[0], corners[2]].map(([x, y]) => ({ x, y })))
  const found = (await analyst.findPath(parameter, false))!
  // One way, which runs over edge 1 and then edge 2.
  expect(found.edges).toEqual([[1, 2]])
  await parameter.setWeightName('OvID')
  await (await source.getDataset('Roads'))!.setName('Streets')
  // The name of the nodes is derived from that of the network and follows its rename.
  expect([await nodes.getName(), await nodes.getFieldInfos()]).toMatchObject(['Streets_Node', [{}, {}]])
  // The analyst isn't loaded again: what it has loaded outlives the rename.
  expect((await analyst.findPath(parameter, false))!.edges).toEqual([[1, 2]])
  await (await open.getTrackingLayer())!.add(found.routes[0]!, 'result')
  // The two edges come back as one line in which the shared corner appears once.
  expect(map.overlays.get('objects')).toMatchObject([{ geometry: { coordinates: corners } }])
})

test('a theme is worked on class by class, and then a layer shows it', async () => {
  const parcels = (await (await field()).getDataset('Parcels'))!
  // The field may be given in another case; the document below has it as "Name".
  const theme = (await new ThemeUnique().makeDefault((await parcels.toDatasetVector())!, 'name', 13))!
  const added = (await new ThemeUniqueItem().createObj())!
  await added.setUnique('B')
  // "B" has a class already, so -1. "C" is new and goes behind "A" and "B", to index 2.
  expect(await theme.add(added)).toBe(-1)
  await added.setUnique('C')
  expect(await theme.add(added)).toBe(2)
  const moved = (await theme.getItem(0))!
  // Index -1 removes nothing. Once "A" is gone, "B" and "C" move up to 0 and 1, and "A" is added
  // again at 2.
  expect([await theme.remove(-1), await theme.remove(0), await theme.add(moved)]).toEqual([false, true, 2])
  const next = (await theme.getItem(0))!
  // An item stands for its class and not for a place, so `moved` is still "A" after the indexes
  // have shifted.
  expect([await moved.getUnique(), await next.getUnique()]).toEqual(['A', 'B'])
  const style = new GeoStyle()
  style.setFillForeColor(255, 80, 0)
  style.setLineWidth(1.5)
  await moved.setStyle(await heldStyle(style))
  await moved.setCaption('Built up')
  const layer = (await (await openedMap()).addThemeLayer(parcels, theme, true))!
  // The new layer is the first of the document. Its classes are listed as A, B, C, although the
  // theme held them as B, C, A.
  expect(map.session.document!.layers[0]).toMatchObject({
    theme: {
      field: 'Name',
      classes: {
        items: [
          { value: 'A', color: '#FF5000', name: 'Built up', look: { line: { width: 1.5 } } },
          { value: 'B' },
          { value: 'C' },
        ],
      },
    },
  })
  // ThemeUnique is exported as a value without a type, hence InstanceType.
  const shown = (await layer.getTheme()) as InstanceType<typeof ThemeUnique>
  const item = (await shown.getItem(0))!
  // The answered style holds only an id, so its values have to be fetched before they can be read.
  const read = await readStyle((await item.getStyle())!)
  expect([await item.getCaption(), read.getLineWidth()]).toEqual(['Built up', 1.5])
  expect(read.getFillForeColor()).toMatchObject({ r: 255, g: 80, b: 0 })
})

test('the engine has all that the classes call', () => {
  // Rebuilds the engine's names by the same defaults as makeClasses: `setTolerance: {}` in
  // OverlayAnalystParameter gives "JSOverlayAnalystParameter.setTolerance". Entries with `plan`,
  // `does` or `now` are left out, because their tables don't state what they call; those names
  // aren't covered here.
  const called = Object.entries<ClassTable>(tables).flatMap(([name, { module = `JS${name}`, ...table }]) =>
    Object.entries({ ...table.operations, ...table.statics })
      .filter(([, { plan, does, now }]) => !plan && !does && !now)
      .map(([operation, { calls = operation }]) => `${module}.${calls}`),
  )
  // Comparing with an empty list makes a failure print the names that the engine lacks.
  expect(called.filter((name) => !(name in operations))).toEqual([])
})
