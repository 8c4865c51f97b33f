/*
 * Runs the older object interface against the engine's own object operations on a small test map.
 * Before each test a new map is opened and its operations are registered under `Objects`, so calls
 * on classes such as `MapView` and `Workspace` reach that map and not one left by an earlier test.
 * The tests get hold of layers, datasets or records, change something through them, and compare
 * the answers with the session's document, the overlays or the stored objects.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { DatasetType } from '@/engine/codes/DatasetType'
import { EngineType } from '@/engine/codes/EngineType'
import { FieldType } from '@/engine/codes/FieldType'
import { Collector } from '@/engine/collect/Collector'
import { plainField } from '@/engine/data/plainField'
import { fieldPath, openTestMap, type TestMap } from '@/engine/edit/testMap'
import { createObjects, objectOperations } from '@/engine/objects/createObjects'
import { createDisplayOperations } from '@/engine/services/display'
import { createLayerOperations } from '@/engine/services/layers'
import { createODatasource } from '@/engine/services/ODatasource'
import { createRoadCollecting } from '@/engine/services/roadCollecting'
import { createWorkspaceOperations } from '@/engine/services/workspace'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { provide } from '../registry'
import { heldStyle, MapView, Workspace } from './classes'
import { GeoStyle } from './GeoStyle'

/**
 * A closed ring: the first corner is repeated at the end. `square(0, 0.01)` runs (0, 0), (0.01,
 * 0), (0.01, 0.01), (0, 0.01) and back to (0, 0).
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

beforeEach(async () => {
  // The order matters: `Parcels` is expected as layer 0 and dataset 0, and parcel B, the second
  // object, is selected by the id 2.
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
  // The alias is what `field` asks for, and the part after the `@` in the layer name
  // `Parcels@Field`.
  const datasources = [{ alias: 'Field', server: fieldPath, engineType: EngineType.PQB }]
  session.change((document) => ({ ...document, datasources }))
  const files = new DeviceFiles(memoryStore()) as unknown as FileService
  // The position is an empty object, so a test that needs the device's place has to supply one
  // here.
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
  // The map's services go straight into `createObjects`; only `Objects` is put in the registry,
  // where it replaces that of the test before.
  provide('Objects', objectOperations(createObjects(session, services as never, files)))
})

/** As pages come to it: by the map view on the screen. */
async function openedMap() {
  // No view is mounted, so the id of the session's view is set by hand; `getMapControl` finds the
  // map by it.
  const view = Object.assign(new MapView(), { _OVMapViewId: map.session.view!.id })
  return (await (await view.getMapControl())!.getMap())!
}
const field = async () => (await (await new Workspace().createObj())!.getDatasource('Field'))!

test('what callers hold is what the map shows', async () => {
  const open = await openedMap()
  const layer = (await open.getLayer(0))!
  expect((await open.getLayersByType())![0]).toMatchObject({ id: layer._OVLayerId, name: 'Parcels@Field' })
  await layer.setCaption('Plots')
  // Read from the document, not through `layer`, to show that the change got as far as the map.
  expect(map.session.document!.layers[0]!.caption).toBe('Plots')

  const selection = (await layer.getSelection())!
  // A duplicate is refused: the first call answers 0, the second -1. The records made from the
  // selection then stand on parcel B.
  expect([await selection.add(2), await selection.add(2)]).toEqual([0, -1])
  const records = (await selection.toRecordset())!
  expect(await records.getFieldInfo()).toContainEqual({ name: 'Name', value: 'B' })

  const shape = (await records.getGeometry())!
  const style = new GeoStyle()
  style.setLineColor(255, 80, 0)
  await shape.setStyle(await heldStyle(style))
  await (await open.getTrackingLayer())!.add(shape, '')
  // The parts of the colour in hex: 255 is FF, 80 is 50 and 0 is 00.
  expect(map.overlays.get('objects')).toMatchObject([{ style: { line: { color: '#FF5000' } } }])
})

test('a dataset that is renamed keeps its id and stays on the map; a name that is taken is refused', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const source = await field()
  const dataset = (await source.getDataset('Parcels'))!
  await dataset.setName('Plots')
  // Fetched anew by its place, the renamed dataset must answer with the same id, so that objects
  // held by callers stay valid.
  expect((await source.getDataset(0))!._OVDatasetId).toBe(dataset._OVDatasetId)
  // `Wells` is the other dataset of the map. The refusal doesn't throw: the call resolves and the
  // name stays as it was.
  await dataset.setName('Wells')
  expect(await dataset.getName()).toBe('Plots')
  expect(map.session.document!.layers[0]).toMatchObject({ dataset: 'Plots' })
})

test('ids of what is gone are refused, also when something of the same name has come since', async () => {
  const errors = vi.spyOn(console, 'error').mockReturnValue()
  const open = await openedMap()
  const layer = (await open.getLayer('Parcels@Field'))!
  const dataset = (await layer.getDataset())!
  await open.removeLayer('Parcels@Field')
  // The new layer shows the same dataset, so a lookup by name alone would wrongly bring the old
  // `layer` back to life.
  await open.addLayer(dataset)
  expect(await layer.getCaption()).toBeUndefined()
  expect(errors).toHaveBeenLastCalledWith(expect.stringContaining('Layer.getCaption'))
})

test('a filter that tries to be SQL finds nothing and does nothing', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const parcels = (await (await (await field()).getDataset('Parcels'))!.toDatasetVector())!
  // A plain comparison comes first: it shows that `query` works, so the `undefined` below is due
  // to the filter.
  const found = await parcels.query({ attributeFilter: "Name='B'" })
  expect(found!.geo.features.map(({ properties }) => properties.Name)).toEqual(['B'])
  expect(await parcels.query({ attributeFilter: '1=1; DROP TABLE Parcels' })).toBeUndefined()
  // Both parcels are still stored.
  expect(await map.objects('Parcels')).toHaveLength(2)
})
