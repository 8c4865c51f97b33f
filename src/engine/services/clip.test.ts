/*
 * Runs `clipMap` on a small map with two wells and a parcel, and follows the drawn screen area
 * through to the datasets, layers and files that come out. The map, the in-memory file store and
 * the operation are made anew before each test, so numbered names such as `Wells_1` start over.
 * Cuts without a name are checked in the open document and its datasource, cuts with a name mostly
 * in the files of the new map. Where a test cuts twice the order matters, since the second cut
 * meets the names that the first one took.
 */
import { beforeEach, expect, test } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { DatasetType } from '../codes/DatasetType'
import type { RasterBlock } from '../data/types'
import { allLayers } from '../document/layerTree'
import { newLayer } from '../document/newLayer'
import { fieldPath, openTestMap, type TestMap } from '../edit/testMap'
import { wgs84 } from '../geometry/crs'
import type { Line } from '../geometry/types'
import { animationText } from '../plot/animation/animationFile'
import { newNode } from '../plot/animation/newNode'
import { createSideWork } from '../worker/sideWork'
import { readSavedMap } from '../workspace/savedMap'
import { type ClipLayer, createClipOperations } from './clip'

/** On the screen, and where that lies on the map. */
const drawn = [
  { x: 100, y: 100 },
  { x: 100, y: 300 },
  { x: 300, y: 300 },
  { x: 300, y: 100 },
]
const square = (from: number, to: number): Line => [
  [from, from],
  [to, from],
  [to, to],
  [from, to],
  [from, from],
]

let map: TestMap
let files: FileService
let clipMap: ReturnType<typeof createClipOperations>['clipMap']

beforeEach(async () => {
  // The drawn area reaches from about -0.01 to 0.01 on both axes, 0.0001 to a pixel. So the well
  // at 0 lies inside, the one at 0.02 outside, and the parcel, which runs from 0 to 0.02, is cut
  // at 0.01.
  map = await openTestMap([
    {
      name: 'Wells',
      type: DatasetType.POINT,
      objects: [0, 0.02].map((x) => ({ type: 'Point', coordinates: [x, x] })),
    },
    {
      name: 'Parcels',
      type: DatasetType.REGION,
      objects: [{ type: 'Polygon', coordinates: [square(0, 0.02)] }],
    },
  ])
  files = new DeviceFiles(memoryStore()) as unknown as FileService
  const sideWork = createSideWork(map.session.data, files, map.startSideWorker)
  clipMap = createClipOperations(map.session, files, sideWork).clipMap
})

/**
 * Unless `more` says otherwise the cut is exact, because `clipMap` takes a missing `IsExactClip`
 * as true. The target is the datasource that the layers come from, so results need a number beside
 * the old names.
 */
const layer = (LayerName: string, more: Partial<ClipLayer> = {}): ClipLayer => ({
  LayerName,
  IsClipInRegion: true,
  IsErase: false,
  DatasourceTarget: 'Field',
  ...more,
})
const widths = async (dataset: string) =>
  (await map.objects(dataset)).map(({ geometry }) => {
    const xs = (geometry!.coordinates as unknown as Line[]).flat().map(([x]) => x)
    // Rounding keeps tiny floating-point remainders at the cut edge from failing the comparison
    // with 0.01.
    return [Math.min(...xs), Math.max(...xs)].map((x) => Number(x.toFixed(6)))
  })

test('what lies inside goes into new datasets, or what is left without it; the old ones stay', async () => {
  await clipMap(drawn, [layer('Wells@Field'), layer('Parcels@Field')])
  await clipMap(drawn, [
    layer('Wells@Field', { IsErase: true }),
    layer('Parcels@Field', { IsExactClip: false }),
  ])
  // `IsClipInRegion` and `IsErase` both true mean the outside, which leaves `Wells_2` the well at
  // 0.02. `Parcels_2` still reaches 0.02 because an inexact cut keeps objects whole.
  expect((await map.objects('Wells_1')).map(({ geometry }) => geometry!.coordinates)).toEqual([[0, 0]])
  expect((await map.objects('Wells_2')).map(({ geometry }) => geometry!.coordinates)).toEqual([[0.02, 0.02]])
  expect([await widths('Parcels_1'), await widths('Parcels_2')]).toEqual([[[0, 0.01]], [[0, 0.02]]])
  expect(await map.objects('Wells')).toHaveLength(2)
  const { layers } = map.session.document!
  expect(layers.slice(0, 4).map(({ name }) => name)).toEqual(
    ['Wells_2', 'Parcels_2', 'Wells_1', 'Parcels_1'].map((name) => `${name}@Field`),
  )
  // One call is one step of the history: a single undo takes away both layers of the second cut
  // and leaves those of the first.
  await map.session.history.undo()
  expect(map.session.document!.layers).toEqual(layers.slice(2))
})

// Cells are 0.001 wide, so the drawn area covers the middle 20 by 20 of 40 by 40. Leaving it out
// keeps the full size and empties those 400 cells.
test.each<[string, Partial<ClipLayer>, size: number[], empty: number]>([
  ['along its cells', { IsExactClip: false }, [20, 20], 0],
  ['exactly, along a slanted area', { IsExactClip: true }, [20, 20], 220],
  ['leaving the area out', { IsExactClip: false, IsErase: true }, [40, 40], 400],
])('a grid is cut %s', async (_, order, [width, height], empty) => {
  const { data } = map.session
  const bounds = { left: -0.02, right: 0.02, bottom: -0.02, top: 0.02 }
  const spec = { name: 'Dem', type: DatasetType.GRID, crs: wgs84, bounds, width: 40, height: 40, bands: 1 }
  await data.createRaster(fieldPath, spec)
  const cells = Float32Array.from({ length: 1600 }, (_, i) => i)
  await data.writeRaster({ path: fieldPath, dataset: 'Dem' }, { column: 0, row: 0, width: 40, height: 40 }, [
    cells,
  ])
  map.session.change((document) => ({
    ...document,
    layers: [newLayer(document, 'Field', spec), ...document.layers],
  }))
  // A diamond that reaches 9.75 cells from the middle. In each quarter 1 + 2 + ... + 9 = 45 cells
  // have their centre inside, which keeps 180 of 400 and empties 220. Corners a full 10 cells out
  // would put centres right on the edge, where the count could go either way.
  const slanted = [
    { x: 200, y: 102.5 },
    { x: 102.5, y: 200 },
    { x: 200, y: 297.5 },
    { x: 297.5, y: 200 },
  ]
  await clipMap(order.IsExactClip ? slanted : drawn, [layer('Dem@Field', order)])
  const info = await data.dataset({ path: fieldPath, dataset: 'Dem_1' })
  expect(info.raster).toEqual({ width, height, bands: 1 })
  const query = { bounds: info.bounds!, crs: wgs84, width: width!, height: height! }
  const { bands }: RasterBlock = await data.raster({ path: fieldPath, dataset: 'Dem_1' }, query)
  expect(bands[0]!.filter(Number.isNaN)).toHaveLength(empty)
  // Shows that cells keep their place. With a width of 20, index 20 * 10 + 5 is column 5 of row
  // 10, which was column 15 of row 20 before the cut: value 815. At full width both sides are 805.
  expect(bands[0]![width! * (height! / 2) + 5]).toBe(cells[20 * 40 + (40 - width!) / 2 + 5])
})

test('a grid that lies elsewhere leaves the others their cut; alone it is no success', async () => {
  const { data } = map.session
  const bounds = { left: 1, right: 2, bottom: 1, top: 2 }
  const spec = { name: 'Far', type: DatasetType.GRID, crs: wgs84, bounds, width: 4, height: 4, bands: 1 }
  await data.createRaster(fieldPath, spec)
  map.session.change((document) => ({
    ...document,
    layers: [newLayer(document, 'Field', spec), ...document.layers],
  }))
  // An empty target falls back to the alias of the layer's own datasource, so `Wells_1` lands in
  // `Field`.
  await clipMap(drawn, [layer('Far@Field'), layer('Wells@Field', { DatasourceTarget: '' })])
  const { datasets } = await data.datasource(fieldPath)
  expect(datasets.map(({ name }) => name)).toEqual(['Wells', 'Parcels', 'Far', 'Wells_1'])
  // The empty name takes the path that adds layers to the open map, `West` the one that saves a
  // new map. Each has its own check for an empty result.
  for (const name of ['', 'West']) await expect(clipMap(drawn, [layer('Far@Field')], name)).rejects.toThrow()
})

test("a name makes a map of its own, with its own data and the user's marks as they are", async () => {
  const before = map.session.document
  const marks = { filterLayers: ['Parcels@Field'] }
  await clipMap(drawn, [layer('Wells@Field'), layer('Parcels@Field')], 'Cut', '', marks)
  await clipMap(drawn, [layer('Wells@Field')], 'Cut')
  const folder = `${map.session.account}/Data/Map`
  expect((await files.list(folder)).map(({ name }) => name)).toEqual([
    'Cut.exp',
    'Cut.xml',
    'Cut_1.exp',
    'Cut_1.xml',
  ])
  // A marked layer is ordered like the others but not cut: the new map goes on reading it from
  // `Field`, which is why both datasources are listed.
  expect(JSON.parse(await files.readText(`${folder}/Cut.exp`))).toMatchObject({
    ...marks,
    Datasources: [{ Alias: 'Field' }, { Alias: 'Cut' }],
  })
  expect(await files.readText(`${folder}/Cut.xml`)).toContain('alias="Field" dataset="Parcels"')
  await map.session.openDatasource('Cut')
  const { datasets } = await map.session.data.datasource(map.session.path('Cut')!)
  expect(datasets).toMatchObject([{ name: 'Wells', count: 1 }])
  // Identity, not just equality: saving a cut as a new map must not touch the open document.
  expect(map.session.document).toBe(before)
})

test('layers whose data were deleted leave the others their cut; alone they are no success', async () => {
  const { session } = map
  const trees = { name: 'Trees', type: DatasetType.POINT, crs: wgs84 }
  // This layer names a datasource that was never opened, while `Parcels` below loses only its
  // dataset. Both must count as deleted data and not stop the cut.
  session.change((document) => ({
    ...document,
    layers: [newLayer(document, 'Deleted', trees), ...document.layers],
  }))
  await session.data.deleteDataset(fieldPath, 'Parcels')
  const orders = [layer('Trees@Deleted'), layer('Parcels@Field'), layer('Wells@Field')]
  await clipMap(drawn, orders)
  expect(await map.objects('Wells_1')).toHaveLength(1)
  await clipMap(drawn, orders, 'Cut')
  expect(await files.readText(`${session.account}/Data/Map/Cut.xml`)).not.toMatch(/Parcels|Trees/)
  await expect(clipMap(drawn, orders.slice(0, 2))).rejects.toThrow('nothing to cut')
})

test('when one layer fails, nothing new stays', async () => {
  // `cutLayers` looks up every ordered layer before the side work starts, so the unknown name
  // stops the call before `Wells` is cut.
  await expect(clipMap(drawn, [layer('Wells@Field'), layer('Gone@Field')])).rejects.toThrow('Gone')
  const { datasets } = await map.session.data.datasource(fieldPath)
  expect(datasets.map(({ name }) => name)).toEqual(['Wells', 'Parcels'])
})

test('what is cut keeps the name that its user gave it, its look and its group', async () => {
  const look = { minScale: 5000, opacity: 0.5 }
  const group = { kind: 'group', name: 'Plan', caption: 'Plan', visible: true, maxScale: 0, ...look } as const
  map.session.change((document) => {
    const layers = document.layers.map((each) => ({ ...each, ...look, caption: `Old ${each.caption}` }))
    return { ...document, layers: [{ ...group, layers }] }
  })
  const orders = [layer('Wells@Field'), layer('Parcels@Field')]
  for (const _ of 'ab') await clipMap(drawn, orders)
  // `allLayers` lists the group itself before its members, so the first entry is dropped.
  const [, ...inside] = allLayers(map.session.document!.layers)
  expect(inside.map(({ layer }) => layer.caption)).toEqual(
    ['_2', '_1', ''].flatMap((end) => [`Old Wells@Field${end}`, `Old Parcels@Field${end}`]),
  )
  expect(inside[0]).toMatchObject({ layer: look, group: 'Plan' })
  await clipMap(drawn, orders, 'Cut')
  const saved = await readSavedMap(files, `${map.session.account}/Data/Map/Cut.xml`)
  // In the new map the caption carries no number, since the layer it was cut from isn't there
  // beside it.
  const layers = [{ ...look, caption: 'Old Wells@Field', alias: 'Cut' }, look]
  expect(saved.layers).toMatchObject([{ ...group, layers }])
})

test('an animation goes along with a symbol that it moves', async () => {
  const { session } = map
  const folder = `${session.account}/Data/Animation`
  const moves = (layerName: string, geoId: number) =>
    animationText([
      newNode(3, { layerName, geoId, name: 'Show', startMode: 1, startTime: 0, durationTime: 5 }),
    ])
  // The cut below keeps what lies outside, so only object 2, the well at 0.02, gets into the new
  // map. Of the other plans, one moves the well that is gone, one a layer that wasn't ordered, and
  // the last can't be parsed.
  const plans = {
    drill: moves('Wells@Field', 2),
    'the well was cut off': moves('Wells@Field', 1),
    'the layer stayed behind': moves('Parcels@Field', 1),
    damaged: '{',
  }
  for (const [name, text] of Object.entries(plans))
    await files.write(`${folder}/${session.document!.name || 'Map'}/${name}.json`, text)
  await clipMap(drawn, [layer('Wells@Field', { IsErase: true })], 'Cut')
  // By its id an animation knows its symbol.
  expect((await files.listDeep(`${folder}/Cut`)).map(({ name }) => name)).toEqual(['drill.json'])
  expect(await files.readText(`${folder}/Cut/drill.json`)).toBe(plans.drill)
})

test('a map that is cut out draws with the symbols of its map, not with those of a deleted one of its name', async () => {
  const { session } = map
  const folder = `${session.account}/Data/Symbol`
  session.change((document) => ({ ...document, name: 'Farm' }), { silent: true })
  session.markSaved(`${session.account}/Data/Map/Farm.xml`)
  // `Cut.sym` has no map or datasource beside it, so the name `Cut` still counts as free. Its
  // symbols have to move to `Cut_1` before those of `Farm` are copied, or the new map would draw
  // with cranes.
  for (const [name, text] of Object.entries({ Farm: 'wells', Cut: 'cranes' }))
    await files.write(`${folder}/${name}.sym`, text)
  await clipMap(drawn, [layer('Wells@Field')], 'Cut')
  const texts = ['Cut', 'Cut_1'].map((name) => files.readText(`${folder}/${name}.sym`))
  expect(await Promise.all(texts)).toEqual(['wells', 'cranes'])
})
