/*
 * Runs road collecting against a test map, with device files kept in memory and a fixed walk in
 * place of real positions. A session, a collector and one file store are shared by the operations
 * under test, so a rename made through one of them shows in what another has kept. Roads come in
 * two ways, from the walk and from taps on the map. The checks read back stored features, layers
 * and unfinished tracks as well as the answers of the calls.
 */
import { expect, test } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { Action } from '../codes/Action'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { Collector } from '../collect/Collector'
import { plainField } from '../data/plainField'
import { findLayer } from '../document/layerTree'
import { editorOf } from '../edit/Editor'
import { fieldPath, openTestMap, type TestDataset } from '../edit/testMap'
import { webMercator, wgs84 } from '../geometry/crs'
import { lineLength } from '../geometry/lineLength'
import type { Line } from '../geometry/types'
import { indoor } from '../roads/building'
import { floorsOf } from '../roads/Floors'
import { readSavedMap, writeSavedMap } from '../workspace/savedMap'
import { createEditingOperations } from './editing'
import { createRoadCollecting } from './roadCollecting'
import { createTaggingOperations } from './tagging'

/**
 * Due north in two steps of 0.001° of latitude, about 111.2 m each. The walk as a whole is
 * therefore 222.5 m long.
 */
const way: Line = [
  [10.01, 50],
  [10.01, 50.001],
  [10.01, 50.002],
]

async function begin(datasets: TestDataset[] = []) {
  const map = await openTestMap(datasets)
  const files = new DeviceFiles(memoryStore()) as unknown as FileService
  // A copy, because each position asked for is taken off the front. A test can take three
  // positions; a fourth call finds nothing to destructure and rejects.
  const rest = [...way]
  const position = {
    current: async () => {
      const [longitude, latitude] = rest.shift()!
      return { longitude, latitude, accuracy: 3, time: 0 }
    },
  }
  const collector = new Collector(map.session, { position, files })
  // The operations get the same files as the collector, so that renaming a dataset also reaches
  // tracks left unfinished there.
  return { map, files, collector, roads: createRoadCollecting(map.session, collector, files) }
}

/**
 * Lies along the equator, so that a tap at its middle, [0.005, 0], hits it.
 */
const drawn: Line = [
  [0, 0],
  [0.01, 0],
]

test('walked and drawn roads go into a layer of their own, where alone fingers select', async () => {
  const { map, roads } = await begin([
    { name: 'Walls', type: DatasetType.LINE, objects: [{ type: 'LineString', coordinates: drawn }] },
  ])
  const { session } = map
  const { datasourceName, datasetName } = await roads.createDefaultDataset()
  const { layer } = findLayer(session.document!, `${datasetName}@${datasourceName}`)
  expect(layer).toMatchObject({ visible: true, editable: true, selectable: true })

  // No position has been taken yet, so there is no line to store.
  expect(await roads.submitIncrement()).toBe(false)
  for (const _ of way) await roads.startGpsIncrement()
  // Undo takes the last position away and redo brings it back. The length checked below would be
  // half as much if redo had lost it.
  await roads.undoIncrement()
  await roads.redoIncrement()
  expect(await roads.submitIncrement()).toBe(true)

  const editor = editorOf(session)
  await editor.setAction(Action.CREATEPOLYLINE)
  await map.tap(...drawn)
  // A busy device may only now come to make the layer for marks.
  await createTaggingOperations(session).newTaggingDataset('Marks', 'anna')
  expect(await editor.submit()).toBe(true)

  const ref = { path: session.path(datasourceName)!, dataset: datasetName }
  // Ids follow the order of storing: the walk was submitted first, the drawing second.
  const [walked, byHand] = await session.data.features(ref, [1, 2])
  expect(lineLength(walked.geometry!.coordinates as Line)).toBeCloseTo(222.5, 1)
  expect(byHand.geometry!.coordinates).toEqual(drawn)

  await editor.setAction(Action.SELECT)
  // The wall has the same coordinates as the drawn road, so this tap touches both. The road is
  // selected alone because collecting has restricted the editor to its layer.
  await map.tap([0.005, 0])
  expect([...editor.selection.layers.keys()]).toEqual([`${datasetName}@${datasourceName}`])
  await roads.cancelIncrement()
  // With the drawn road gone, the wall is the one line left under the tap. Selecting it proves
  // that ending the tool lifted the restriction.
  await session.data.apply(ref.path, [{ dataset: datasetName, id: 2, before: byHand, after: null }])
  // Ending the tool switched the editor to panning, so selecting has to be chosen again.
  await editor.setAction(Action.SELECT)
  await map.tap([0.005, 0])
  expect([...editor.selection.layers.keys()]).toEqual(['Walls@Field'])
})

test('a walk goes along to another dataset, outlives its new name and the end of the tool', async () => {
  const { roads, collector } = await begin([{ name: 'Lanes', type: DatasetType.LINE }])
  const lanes = { datasourceName: 'Field', datasetName: 'Lanes' }
  await roads.createDefaultDataset()
  // One position is taken before the change of dataset and one after it. The count of 2 below
  // shows that the first was carried over.
  await roads.gpsBegin()
  await roads.setCurrentDataset(lanes)
  await roads.gpsBegin()
  await roads.modifyDatasetName({ ...lanes, newDatasetName: 'Paths' })
  await roads.cancelIncrement()
  const [track] = await collector.unfinished()
  expect(track).toMatchObject({ dataset: 'Paths', count: 2 })
  await collector.resume(track.id)
  expect(await collector.submit()).toBe(true)
})

test('undo, an edit under way and one that was left go on with a dataset that got other names', async () => {
  const lane = { type: 'LineString', coordinates: drawn } as const
  const { map, files, roads } = await begin([
    { name: 'Lanes', type: DatasetType.LINE, objects: [lane, lane] },
  ])
  const { session } = map
  const editing = createEditingOperations(session, files)
  const editor = editorOf(session)
  // Has three vertices where the others have two, so counting vertices tells a reshaped road from
  // an untouched one.
  const longer = { ...lane, coordinates: [...drawn, [0.02, 0]] }
  const rename = (datasetName: string, newDatasetName: string) =>
    roads.modifyDatasetName({ datasourceName: 'Field', datasetName, newDatasetName })
  const shapes = async (name: string) =>
    (await map.objects(name)).map(({ geometry }) => (geometry!.coordinates as Line).length)

  // The removal is the first step in the history and the reshaping, once submitted, the second.
  await editor.remove('Lanes@Field', [2])
  await editor.appoint('Lanes@Field', 1)
  await editor.reshape(() => longer)
  // The reshaped road isn't stored yet, so the edit has to follow its dataset to the new name.
  await rename('Lanes', 'Paths')
  // Another dataset may have the former name by now.
  await session.data.createDataset(fieldPath, { name: 'Lanes', type: DatasetType.LINE, crs: wgs84 })
  expect(await editing.submit()).toBe(true)
  // Road 2 is removed and road 1 has its third vertex. Had the edit kept the former name, it would
  // have gone to the new, empty dataset.
  expect(await shapes('Paths')).toEqual([3])
  await rename('Paths', 'Alleys')
  // The first undo takes back the reshaping and the second the removal, though both were made
  // under earlier names. That gives two roads of two vertices; one redo removes road 2 again.
  await session.history.undo()
  await session.history.undo()
  expect(await shapes('Alleys')).toEqual([2, 2])
  await session.history.redo()
  expect(await shapes('Alleys')).toEqual([2])

  await editor.reshape(() => longer)
  // The draft is left before the edit is cancelled, and it is still listed as unfinished
  // afterwards.
  editor.drafts!.leave()
  editor.cancel()
  await rename('Alleys', 'Ways')
  const [left] = await editing.getUnfinishedEdits()
  expect(left).toMatchObject({ dataset: 'Ways' })
  await editing.resumeEdit(left.id)
  expect(await editing.submit()).toBe(true)
  expect(await shapes('Ways')).toEqual([3])
  // The dataset that took over the former name has received nothing from these edits.
  expect(await shapes('Lanes')).toEqual([])
})

test('open and saved maps go on showing a dataset under its new name, and lose a deleted one', async () => {
  const { map, files, roads } = await begin([
    { name: 'Lanes', type: DatasetType.LINE },
    { name: 'Paths', type: DatasetType.LINE },
  ])
  const { session } = map
  const document = session.document!
  const linked = {
    ...document,
    datasources: [{ alias: 'Field', server: session.path('Field')!, engineType: 219 }],
  }
  // The same document is opened and saved, so both begin alike and each change can be compared in
  // the two.
  session.replace(linked)
  const saved = await writeSavedMap(files, session.account, linked)
  // Captions of the open map come first, then those of the saved one, which is read from the files
  // anew at each call.
  const shown = async () => {
    const kept = await readSavedMap(files, saved)
    return [session.document!, kept].map(({ layers }) => layers.map(({ caption }) => caption).join())
  }
  const lanes = { datasourceName: 'Field', datasetName: 'Lanes' }
  await expect(roads.modifyDatasetName({ ...lanes, newDatasetName: 'Paths' })).rejects.toMatchObject({
    name: 'Exists',
  })
  await roads.modifyDatasetName({ ...lanes, newDatasetName: 'Alleys' })
  expect(await shown()).toEqual(['Alleys@Field,Paths@Field', 'Alleys@Field,Paths@Field'])
  // The new name is already in the saved map, so the open one doesn't count as having unsaved
  // changes.
  expect(session.modified).toBe(false)
  await roads.deleteDatasetAndLayer({ ...lanes, datasetName: 'Alleys' })
  expect(await shown()).toEqual(['Paths@Field', 'Paths@Field'])
  expect(await roads.getLineDataset()).toEqual([{ ...lanes, datasetName: 'Paths' }])
})

test('datasets are merged with the names of their roads; other systems are refused before anything is written', async () => {
  const road = (values: Record<string, string>) => ({
    geometry: { type: 'LineString' as const, coordinates: drawn },
    values,
  })
  const text = (name: string) => [plainField(name, FieldType.TEXT)]
  const { map, roads } = await begin([
    {
      name: 'Roads',
      type: DatasetType.LINE,
      fields: text('RoadName'),
      objects: [road({ RoadName: 'Main' })],
    },
    { name: 'Lanes', type: DatasetType.LINE, fields: text('name'), objects: [road({ name: 'Mill Lane' })] },
    { name: 'Plan', type: DatasetType.LINE, crs: webMercator },
  ])
  const dataset = (datasetName: string) => ({ datasourceName: 'Field', datasetName })
  // Road names are in the field "name" here, but in "RoadName" in the target. The picked field
  // tells the merge which values to move across.
  const lanes = { ...dataset('Lanes'), selectedFieldInfo: 'name' }
  const named = async () => (await map.objects('Roads')).map(({ values }) => values.RoadName)
  expect(await roads.mergeDataset(dataset('Roads'), [lanes, dataset('Plan')])).toEqual(['Plan'])
  // Lanes would have fitted, but one refused dataset keeps the others out too.
  expect(await named()).toEqual(['Main'])
  expect(await roads.mergeDataset(dataset('Roads'), [lanes])).toBe(true)
  expect(await named()).toEqual(['Main', 'Mill Lane'])
})

test('inside a building, ways lie on the floor that the map showed, also when the tool was left before they were stored', async () => {
  // An empty map has no building in view.
  expect(await (await begin()).roads.addNetWorkDataset()).toBe(false)
  const fields = [plainField('floor', FieldType.TEXT)]
  // Pairs each x with the y at the same index, which gives the closed square (0, 0), (0.01, 0),
  // (0.01, 0.01), (0, 0.01), (0, 0).
  const hall = [0, 0.01, 0.01, 0, 0].map((x, n) => [x, [0, 0, 0.01, 0.01, 0][n]])
  const onFloor = (floor: string) => ({
    geometry: { type: 'Polygon' as const, coordinates: [hall] },
    values: { floor },
  })
  const { map, roads, collector } = await begin([
    { name: indoor.floors, type: DatasetType.REGION, fields, objects: [onFloor('F1'), onFloor('F2')] },
    { name: indoor.ways, type: DatasetType.LINE, fields },
  ])
  const { session } = map
  const layers = () => session.document!.layers.map(({ name }) => name)
  // Keeps the floors and drops the layer of ways, so that the tool has to lend one and give it
  // back.
  session.change((document) => ({ ...document, layers: document.layers.slice(0, 1) }))
  session.markSaved('/Mall.xml')
  const before = layers()
  const floors = floorsOf(session)
  expect(await floors.show('F2')).toBe('F2')
  expect(await roads.addNetWorkDataset()).toBe(true)
  const editor = editorOf(map.session)
  await editor.setAction(Action.CREATEPOLYLINE)
  await map.tap([0.002, 0.002], [0.004, 0.002])
  // Not awaited on purpose: the tool is left while the way may still be on its way into the lent
  // layer, which must stay until it is stored.
  const isStored = editor.submit()
  for (const _ of way) await roads.gpsBegin()
  await roads.removeNetworkDataset()
  expect(await isStored).toBe(true)
  expect([layers(), session.modified]).toEqual([before, false])
  const [track] = await collector.unfinished()
  // Taking up the walk again needs the layer of ways once more, so it is there to be dropped after
  // the walk is stored.
  await collector.resume(track.id)
  await collector.submit()
  expect(await collector.dropSpareLayers()).toEqual(['Indoor ways@Field'])
  expect([layers(), session.modified]).toEqual([before, false])
  // One way was drawn and the other walked; both carry the floor shown when the tool was begun.
  expect((await map.objects(indoor.ways)).map(({ values }) => values.floor)).toEqual(['F2', 'F2'])
})
