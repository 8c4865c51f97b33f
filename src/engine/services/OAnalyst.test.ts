import { expect, test } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore } from '@/platform/files/memoryStore'
import { BufferEndType } from '../codes/BufferEndType'
import { DatasetType } from '../codes/DatasetType'
import { openTestMap, type TestDataset, type TestMap } from '../edit/testMap'
import { wgs84 } from '../geometry/crs'
import { localPlane } from '../geometry/localPlane'
import { planeArea } from '../geometry/planeArea'
import { piecesOf, type Region } from '../geometry/region'
import { regionArea } from '../geometry/regionArea'
import type { Geometry, Line } from '../geometry/types'
import { createSideWork } from '../worker/sideWork'
import { createOAnalyst } from './OAnalyst'

const metres = localPlane([0, 0])
const line = (...coordinates: Line): Geometry => ({ type: 'LineString', coordinates })
const point = (...coordinates: number[]): Geometry => ({ type: 'Point', coordinates })

let map: TestMap
let analyst: ReturnType<typeof createOAnalyst>
async function open(datasets: TestDataset[]) {
  map = await openTestMap(datasets)
  const files = new DeviceFiles(memoryStore()) as unknown as FileService
  analyst = createOAnalyst(map.session, files, createSideWork(map.session.data, files, map.startSideWorker))
}
const field = (dataset: string) => ({ datasource: 'Field', dataset })
const planeSize = (region: Region) => piecesOf(region).reduce((sum, rings) => sum + planeArea(rings), 0)
const areas = async (dataset: string, sizeOf = planeSize) =>
  (await map.objects(dataset)).map(({ geometry }) => Math.round(sizeOf(geometry as Region) * 10) / 10)

test.each<[string, object, area: number]>([
  ['left', { leftDistance: 10, endType: BufferEndType.FLAT }, 10_000],
  ['both sides', { leftDistance: 10, rightDistance: 10, endType: BufferEndType.FLAT }, 20_000],
  ['round', { leftDistance: 10, rightDistance: 10, endType: BufferEndType.ROUND }, 20_314.1],
])('a buffer of a road of 1,000 m, %s', async (_, parameter, area) => {
  await open([{ name: 'Road', type: DatasetType.LINE, crs: metres, objects: [line([0, 0], [1000, 0])] }])
  const option = { showResult: true, geoStyle: { FillOpaqueRate: 70 } }
  await analyst.createBuffer(field('Road'), field('Buffer'), parameter, false, true, option)
  expect(await areas('Buffer')).toEqual([area])
  expect(map.session.document!.layers[0]).toMatchObject({
    dataset: 'Buffer',
    style: { fill: { opacity: 0.7 } },
  })
})

test('several distances around a point, as rings, each with what the point says and its own radius', async () => {
  const well = { geometry: point(5, 5), values: {} }
  await open([{ name: 'Wells', type: DatasetType.POINT, crs: metres, objects: [well] }])
  const radiuses = [30, 10, 20]
  await analyst.createMultiBuffer(field('Wells'), field('Rings'), radiuses, 'Meter', 100, false, true, true)
  expect(await areas('Rings')).toEqual([314.1, 942.3, 1570.5])
  expect((await map.objects('Rings')).map(({ values }) => values.Radius)).toEqual([10, 20, 30])
})

test('distances are metres for data in degrees, too, far north and across the edge of the world', async () => {
  const places = [point(30, 70), point(179.9999, -17)]
  await open([{ name: 'Huts', type: DatasetType.POINT, crs: wgs84, objects: places }])
  const parameter = { leftDistance: 100, rightDistance: 100, endType: BufferEndType.ROUND }
  await analyst.createBuffer(field('Huts'), field('Around'), parameter)
  await analyst.createBuffer(field('Huts'), field('Around'), parameter, true)
  for (const area of await areas('Around', regionArea)) expect(area).toBeCloseTo(31_410.8, -1)
  expect(await areas('Around_1', regionArea)).toEqual([expect.closeTo(2 * 31_410.8, -1)])
  const edge = (await map.objects('Around'))[1].geometry!.coordinates as Line[]
  expect(Math.max(...edge.flat(2).filter((x) => x > 0))).toBeCloseTo(180.00084, 4)
})

test('damaged shapes are repaired or left out with a word, and the rest comes through', async () => {
  const bow: Line = [
    [0, 0],
    [10, 10],
    [10, 0],
    [0, 10],
    [0, 0],
  ]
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
  await analyst.createBuffer(field('Parcels'), field('Near'), { leftDistance: 0 }, false, true, {}, work)
  expect([await areas('Near'), leftOut]).toEqual([[50, 100], [1]])
})
