/*
 * Drives the registration of datasets from the choice of data to the moved result, on stores in
 * memory. Before each test Plan, without a system, is chosen as what is to be moved and Grid, in a
 * Gauss-Krüger system, as the reference. The tests then set pairs of control points, run a
 * transformation by dataset or by a saved file, and read the coordinates or cells back. The
 * service keeps the chosen data and points between calls, so the order of calls within a test
 * matters.
 */
import { beforeEach, expect, test } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore as memoryFiles } from '@/platform/files/memoryStore'
import type { Remote } from '@/platform/worker/channel'
import { type DatasetKind, DatasetType } from '../codes/DatasetType'
import { EngineType } from '../codes/EngineType'
import { TransformationMode } from '../codes/TransformationMode'
import { DataFiles } from '../data/DataFiles'
import { memoryStore } from '../data/storage/memoryStore'
import type { DataService } from '../data/types'
import { newTileLayer } from '../document/newLayer'
import { newMap } from '../document/newMap'
import { sideWorkerIn } from '../edit/testMap'
import { unknownSystem, webMercator } from '../geometry/crs'
import { Systems } from '../geometry/systems/Systems'
import type { CoordinateSystem } from '../geometry/types'
import { controlPointsOf } from '../registration/ControlPoints'
import { halfMap } from '../registration/halfMap'
import type { Session } from '../session'
import { createSession } from '../session/createSession'
import { createSideWork } from '../worker/sideWork'
import { addDatasetLayer } from '../workspace/addLayer'
import { createODatasource } from './ODatasource'
import { createORectifyView } from './ORectifyView'

const { OFFSET, RECTANGLE, LINE, QUADRATIC } = TransformationMode
const path = '/Site.pqb'
const gaussKruger = (await Systems.open()).ofCode(31467)!
/**
 * Numbers in data are positions in the datasource's list of datasets: Plan is created first, Grid
 * second.
 */
const all = [{ datasourceName: 'Site', data: [0] }]
const refer = [{ datasourceName: 'Site', data: [1] }]

let session: Session
let service: ReturnType<typeof createORectifyView>

beforeEach(async () => {
  const store = memoryStore()
  const files = new DeviceFiles(memoryFiles()) as unknown as FileService
  session = createSession(new DataFiles(store) as unknown as Remote<DataService>)
  // The worker shares the session's store, so that what it makes can be read back through
  // session.data.
  const sideWork = createSideWork(session.data, files, () => sideWorkerIn(store))
  service = createORectifyView(session, files, sideWork)
  await session.data.createDatasource(path)
  await session.openDatasource('Site', path)
  await add('Plan', unknownSystem, [5, 5], [10, 20])
  await add('Grid', gaussKruger, [3500000, 5540407])
  await service.setRectifyDataset(all)
  await service.setReferDataset(refer)
})

const add = (name: string, crs: CoordinateSystem, ...places: number[][]) =>
  addKind(DatasetType.POINT, name, crs, places)
/**
 * Writes points whatever the type says; a CAD dataset gets them, too.
 */
const addKind = (type: DatasetKind, name: string, crs: CoordinateSystem, places: number[][]) =>
  session.data.createDataset(
    path,
    { name, type, crs },
    places.map((coordinates) => ({ geometry: { type: 'Point', coordinates }, values: {} })),
  )
/**
 * Asks for the objects 1 and 2; a dataset with a single object answers with one place.
 */
const placesOf = async (dataset: string) =>
  (await session.data.features({ path, dataset }, [1, 2])).map(({ geometry }) => geometry?.coordinates)
/**
 * The two halves of a pair belong together by their index alone.
 */
const pair = (index: number, [x, y]: number[], [toX, toY]: number[]) => {
  service.setOriginalControlPoint(index, x, y)
  service.setTargetControlPoint(index, toX, toY)
}
/**
 * Without a name in the last argument the dataset is moved in its place; with one the result
 * becomes a new dataset.
 */
const row = (datasetName: string, transformationMode: 0 | 1 | 2 | 4, into = '') => ({
  ...{ datasourceName: 'Site', datasetName, transformationMode, saveAs: into ? 1 : 0 },
  ...{ outputDatasourceName: 'Site', outputDatasetName: into || datasetName },
})

test('a plan becomes a new dataset in the system of its reference, and never takes the place of another', async () => {
  pair(0, [0, 0], [100, 100])
  pair(1, [10, 20], [120, 160])
  for (const into of ['moved', 'Moved'])
    await service.rectifyRasterDirectByDataset(row('Plan', RECTANGLE, into))
  // The two pairs stretch x by 120 - 100 over 10 = 2 and y by 160 - 100 over 20 = 3. So [5, 5]
  // goes to [100 + 10, 100 + 15].
  const moved = [
    [110, 115],
    [120, 160],
  ]
  // "Moved" differs from "moved" only in case and counts as taken, so the second result gets a
  // number.
  expect([await placesOf('moved'), await placesOf('Moved_1')]).toEqual([moved, moved])
  expect((await session.data.dataset({ path, dataset: 'moved' })).crs.code).toBe(31467)
  expect(await placesOf('Plan')).toEqual([
    [5, 5],
    [10, 20],
  ])
})

test('running again leaves what is right where it is, and other points are refused there', async () => {
  pair(0, [0, 0], [3, 4])
  const run = () => service.rectifyRasterDirectByDataset(row('Plan', OFFSET))
  const moved = [
    [8, 9],
    [13, 24],
  ]
  // Both runs end at the same places. Adding the offset of 3 and 4 twice would have led from [5,
  // 5] to [11, 13].
  for (let time = 0; time < 2; time++) expect([await run(), await placesOf('Plan')]).toEqual(['Plan', moved])
  // Another target for data that have moved already would call for a second move on top of the
  // first, so it is refused.
  pair(0, [0, 0], [3, 5])
  await expect(run()).rejects.toMatchObject({ code: 'moved' })
  // Whoever comes back another day with the same points has them where they belong, too.
  await service.setRectifyDataset(all)
  pair(0, [0, 0], [3, 4])
  // Choosing the dataset anew doesn't make it forget that it was moved: the same points still
  // leave it in place.
  expect([await run(), await placesOf('Plan')]).toEqual(['Plan', moved])
})

test('the map of a plan that was moved in its place goes along, once all of it has moved', async () => {
  const link = { alias: 'Site', server: path, engineType: EngineType.PQB }
  await add('Pipes', unknownSystem, [500, 500], [510, 520])
  await add('Valves', unknownSystem, [505, 510])
  for (const name of ['Pipes', 'Valves'])
    addDatasetLayer(session, link, await session.data.dataset({ path, dataset: name }))
  // One pair gives the offset for both datasets: 3499500 to the east and 5539907 to the north.
  pair(0, [500, 500], [3500000, 5540407])
  await service.rectifyRasterDirectByDataset(row('Pipes', OFFSET))
  // Valves still lie in the local plane, so the map can't change its system yet.
  expect(session.document?.crs.name).toBe('Local plane')
  await service.rectifyRasterDirectByDataset(row('Valves', OFFSET))
  // The view goes along by the same offset: the middle of the pipes, [505, 510], becomes [3500005,
  // 5540417].
  expect(session.document).toMatchObject({ crs: { code: 31467 }, view: { center: [3500005, 5540417] } })
})

test('a saved registration keeps its mode and does the same to other data', async () => {
  // A quadratic in x and y has six coefficients for each axis, and seven points are one more than
  // that. The remainder by 11 matters: plain squares would put all points on the parabola y = x² /
  // 9, where x² and y can't be told apart.
  const places = [0, 1, 2, 3, 4, 5, 6].map((n) => [n * 3, (n * n) % 11])
  for (const [n, [x, y]] of places.entries()) pair(n, [x, y], [x + 0.01 * x * x, y + 0.02 * x * y])
  service.setTransformationMode(QUADRATIC)
  // Saving under the same name again overwrites nothing: the second file becomes quad1_1, and both
  // are used below.
  expect([await service.rectifyInfoSaveAs('quad1'), await service.rectifyInfoSaveAs('quad1')]).toEqual([
    true,
    true,
  ])
  service.dispose()
  await add('Other', unknownSystem, [10, 10])
  for (const [file, name] of ['quad1', 'quad1_1'].entries())
    await service.rectifyFast({
      ...row('Other', OFFSET, `made${file}`),
      rectifyFilePath: `${session.account}/Data/Rectify/${name}.registration`,
    })
  for (const made of ['made0', 'made1'])
    expect(await placesOf(made)).toEqual([[expect.closeTo(11, 7), expect.closeTo(12, 7)]])
})

test('points are placed in any order, and what is missing is known', async () => {
  service.setTargetControlPoint(1, 7, 8)
  // A point set at index 1 leaves null at index 0, and such a gap or a missing partner means that
  // not all points count.
  expect([service.getControlPoints(), service.isAllPointEffect()]).toEqual([
    { originalPoints: [], targetPoints: [null, { x: 7, y: 8 }] },
    false,
  ])
  // Removing an index closes the gap in both halves, so the target from index 1 moves to 0 and the
  // next original completes the pair.
  service.removeControlPoint(0)
  service.setOriginalControlPoint(0, 1, 2)
  expect([service.getControlPoints(), service.isAllPointEffect()]).toEqual([
    { originalPoints: [{ x: 1, y: 2 }], targetPoints: [{ x: 7, y: 8 }] },
    true,
  ])
})

test('an online map of the open map can show where data belong', async () => {
  const link = {
    alias: 'World',
    server: 'https://tiles.example/{z}/{x}/{y}.png',
    engineType: EngineType.Rest,
  }
  // The map's only datasource is the online one; "Site" stays open in the session beside it.
  const map = newMap('Town')
  const layers = [newTileLayer(map, 'World', 'Streets')]
  session.replace({
    ...map,
    layers,
    datasources: [link],
    view: { ...map.view, center: [1e6, 6e6], scale: 5000 },
  })
  const listed = await createODatasource(session).getDatasetsByWorkspaceDatasource()
  // The online datasource comes second in the list, and its layer is offered like a dataset.
  expect(listed[1]).toMatchObject({ alias: 'World', data: [{ datasetName: 'Streets' }] })
  await service.setReferDataset([{ datasourceName: 'World', data: [0] }])
  const { target } = controlPointsOf(session).now.halves
  expect(target).toMatchObject({
    system: webMercator,
    document: { layers: [{ kind: 'tiles' }], datasources: [link] },
  })
  // Tiles have no extent of their own here, so the half shows what the open map shows. With -3
  // digits the left edge may differ from the centre by up to 500 metres.
  expect(target!.bounds!.left).toBeCloseTo(1e6, -3)
  pair(0, [5, 5], [1e6, 6e6])
  await service.rectifyRasterDirectByDataset(row('Plan', OFFSET, 'Placed'))
  // The result takes the system of the tiles, as it would take that of a reference dataset.
  expect((await session.data.dataset({ path, dataset: 'Placed' })).crs.code).toBe(3857)
})

test('what mixes shapes and symbols keeps upright', async () => {
  await addKind(DatasetType.CAD, 'Drawing', unknownSystem, [[1, 1]])
  // Swaps x and y of a square's corners, which mirrors it at the diagonal. No mere shift or
  // stretch along the axes does that.
  for (const [n, x, y] of [
    [0, 0, 0],
    [1, 9, 0],
    [2, 9, 9],
    [3, 0, 9],
  ])
    pair(n, [x, y], [y, x])
  await expect(service.rectifyRasterDirectByDataset(row('Drawing', LINE))).rejects.toMatchObject({
    name: 'WrongKind',
  })
})

test('a picture hides nothing of what was chosen with it', async () => {
  await addHeights()
  const { datasets } = await session.data.datasource(path)
  const places = ['Heights', 'Plan'].map((wanted) => datasets.findIndex(({ name }) => name === wanted))
  // Heights is chosen first, and yet its layer must come last, beneath the points.
  const { document } = await halfMap(session, [{ datasourceName: 'Site', data: places }])
  expect(document.layers.map(({ name }) => name)).toEqual(['Plan@Site', 'Heights@Site'])
})

/** Eight cells in two rows, each as high as wide, with the values 1 to 8. */
async function addHeights() {
  // Four cells over 40 and two over 20 make each cell 10 by 10. The first row of values is the
  // upper one.
  const bounds = { left: 0, right: 40, bottom: 0, top: 20 }
  const spec = { name: 'Heights', type: DatasetType.GRID, crs: unknownSystem, bounds, bands: 1 }
  await session.data.createRaster(path, { ...spec, width: 4, height: 2 })
  await session.data.writeRaster({ path, dataset: 'Heights' }, { column: 0, row: 0, width: 4, height: 2 }, [
    Float32Array.of(1, 2, 3, 4, 5, 6, 7, 8),
  ])
}
const cellsOf = async (dataset: string) => {
  const { bounds, raster } = await session.data.dataset({ path, dataset })
  const { width, height } = raster!
  // Asks for exactly as many pixels as the dataset has cells, over its own bounds, so each value
  // is a cell and nothing is interpolated.
  const { bands } = await session.data.raster(
    { path, dataset },
    { bounds: bounds!, crs: unknownSystem, width, height },
  )
  return {
    bounds,
    rows: Array.from({ length: height }, (_, row) => [...bands[0].slice(row * width, (row + 1) * width)]),
  }
}
/**
 * Corners of the grid as it is first created, counterclockwise from the lower left.
 */
const corners = [
  [0, 0],
  [40, 0],
  [40, 20],
  [0, 20],
]

test('a grid goes along: cell by cell, turned, and made finer', async () => {
  await addHeights()
  pair(0, [0, 0], [100, 200])
  await service.rectifyRasterDirectByDataset(row('Heights', OFFSET))
  const there = {
    bounds: { left: 100, right: 140, bottom: 200, top: 220 },
    rows: [
      [1, 2, 3, 4],
      [5, 6, 7, 8],
    ],
  }
  expect(await cellsOf('Heights')).toEqual(there)
  await service.rectifyRasterDirectByDataset(row('Heights', OFFSET))
  // A grid, too, knows that it was moved: the second run changes neither its bounds nor its cells.
  expect(await cellsOf('Heights')).toEqual(there)

  await service.setRectifyDataset(all)
  // A quarter turn to the left about the lower left corner.
  for (const [n, [x, y]] of corners.entries()) pair(n, [x + 100, y + 200], [20 - y, x])
  await service.rectifyRasterDirectByDataset(row('Heights', LINE, 'Turned'))
  const turned = await cellsOf('Turned')
  // After a turn to the left the last column, 4 and 8, becomes the top row. Four columns and two
  // rows turn into two columns and four rows.
  expect(turned.rows).toEqual([
    [4, 8],
    [3, 7],
    [2, 6],
    [1, 5],
  ])
  expect(turned.bounds!.right).toBeCloseTo(20, 6)

  // Goes from the last index down, because removing one moves those after it. The pair at 0 is
  // left, enough for an offset.
  for (const n of [3, 2, 1]) service.removeControlPoint(n)
  const finer = { ...row('Heights', OFFSET, 'Finer'), isResmaple: true, resmapleMode: 1, cellSize: '5' }
  await service.rectifyRasterDirectByDataset(finer)
  // Cells of 5 halve the old ones. The centres of row 1 lie a quarter of the way from the upper
  // old row to the lower, which gives 2, 3, 4, 5 at the old column centres. Between them values
  // are interpolated, as in 2.25 and 2.75, and beyond the outer centres 2 and 5 are kept.
  expect((await cellsOf('Finer')).rows[1]).toEqual([2, 2.25, 2.75, 3.25, 3.75, 4.25, 4.75, 5])
})
