import { beforeEach, expect, test } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore as memoryFiles } from '@/platform/files/memoryStore'
import { type DatasetKind, DatasetType } from '../codes/DatasetType'
import { TransformationMode } from '../codes/TransformationMode'
import { DataFiles } from '../data/DataFiles'
import { memoryStore } from '../data/storage/memoryStore'
import { unknownSystem } from '../geometry/crs'
import { Systems } from '../geometry/systems/Systems'
import type { CoordinateSystem } from '../geometry/types'
import type { Session } from '../session'
import { createSession } from '../session/createSession'
import { createORectifyView } from './ORectifyView'

const { OFFSET, RECTANGLE, LINE, QUADRATIC } = TransformationMode
const path = '/Site.pqb'
const gaussKruger = (await Systems.open()).ofCode(31467)!
const all = [{ datasourceName: 'Site', data: [0] }]
const refer = [{ datasourceName: 'Site', data: [1] }]

let session: Session
let service: ReturnType<typeof createORectifyView>

beforeEach(async () => {
  session = createSession(new DataFiles(memoryStore()))
  service = createORectifyView(session, new DeviceFiles(memoryFiles()) as unknown as FileService)
  await session.data.createDatasource(path)
  await session.openDatasource('Site', path)
  await add('Plan', unknownSystem, [5, 5], [10, 20])
  await add('Grid', gaussKruger, [3500000, 5540407])
  await service.setRectifyDataset(all)
  await service.setReferDataset(refer)
})

const add = (name: string, crs: CoordinateSystem, ...places: number[][]) =>
  addKind(DatasetType.POINT, name, crs, places)
const addKind = (type: DatasetKind, name: string, crs: CoordinateSystem, places: number[][]) =>
  session.data.createDataset(
    path,
    { name, type, crs },
    places.map((coordinates) => ({ geometry: { type: 'Point', coordinates }, values: {} })),
  )
const placesOf = async (dataset: string) =>
  (await session.data.features({ path, dataset }, [1, 2])).map(({ geometry }) => geometry?.coordinates)
const pair = (index: number, [x, y]: number[], [toX, toY]: number[]) => {
  service.setOriginalControlPoint(index, x, y)
  service.setTargetControlPoint(index, toX, toY)
}
const row = (datasetName: string, transformationMode: 0 | 1 | 2 | 4, into = '') => ({
  ...{ datasourceName: 'Site', datasetName, transformationMode, saveAs: into ? 1 : 0 },
  ...{ outputDatasourceName: 'Site', outputDatasetName: into || datasetName },
})

test('a plan becomes a new dataset in the system of its reference, and never takes the place of another', async () => {
  pair(0, [0, 0], [100, 100])
  pair(1, [10, 20], [120, 160])
  for (const into of ['moved', 'Moved'])
    await service.rectifyRasterDirectByDataset(row('Plan', RECTANGLE, into))
  const moved = [
    [110, 115],
    [120, 160],
  ]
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
  for (let time = 0; time < 2; time++) expect([await run(), await placesOf('Plan')]).toEqual(['Plan', moved])
  pair(0, [0, 0], [3, 5])
  await expect(run()).rejects.toMatchObject({ code: 'moved' })
  // Whoever comes back another day with the same points has them where they belong, too.
  await service.setRectifyDataset(all)
  pair(0, [0, 0], [3, 4])
  expect([await run(), await placesOf('Plan')]).toEqual(['Plan', moved])
})

test('a saved registration keeps its mode and does the same to other data', async () => {
  const places = [0, 1, 2, 3, 4, 5, 6].map((n) => [n * 3, (n * n) % 11])
  for (const [n, [x, y]] of places.entries()) pair(n, [x, y], [x + 0.01 * x * x, y + 0.02 * x * y])
  service.setTransformationMode(QUADRATIC)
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
  expect([service.getControlPoints(), service.isAllPointEffect()]).toEqual([
    { originalPoints: [], targetPoints: [null, { x: 7, y: 8 }] },
    false,
  ])
  service.removeControlPoint(0)
  service.setOriginalControlPoint(0, 1, 2)
  expect([service.getControlPoints(), service.isAllPointEffect()]).toEqual([
    { originalPoints: [{ x: 1, y: 2 }], targetPoints: [{ x: 7, y: 8 }] },
    true,
  ])
})

test('what mixes shapes and symbols keeps upright', async () => {
  await addKind(DatasetType.CAD, 'Drawing', unknownSystem, [[1, 1]])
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
