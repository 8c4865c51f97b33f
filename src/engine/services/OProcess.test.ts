import { beforeEach, expect, test } from 'vitest'
import { DatasetType } from '../codes/DatasetType'
import { DataFiles } from '../data/DataFiles'
import { memoryStore } from '../data/storage/memoryStore'
import { newMap } from '../document/newMap'
import type { CoordinateSystem } from '../geometry/types'
import type { Session } from '../session'
import { createSession } from '../session/createSession'
import { createOProcess } from './OProcess'

const path = '/Site.pqb'
const unplaced = { name: '', definition: '' }
let session: Session
let service: ReturnType<typeof createOProcess>

beforeEach(async () => {
  session = createSession(new DataFiles(memoryStore()))
  service = createOProcess(session)
  await session.data.createDatasource(path)
  await session.openDatasource('Site', path)
})

const add = (name: string, crs: CoordinateSystem, coordinates: number[]) =>
  session.data.createDataset(path, { name, type: DatasetType.POINT, crs }, [
    { geometry: { type: 'Point', coordinates }, values: {} },
  ])
const placeOf = async (dataset: string) => {
  const [feature] = await session.data.features({ path, dataset }, [1])
  return feature?.geometry?.coordinates
}
const none = { paraNumber: 7, offsetX: 0, offsetY: 0, offsetZ: 0, rotationX: 0, rotationY: 0, rotationZ: 0 }
const order = {
  ...{ datasourceName: 'Site', datasetName: 'Plan', transMothodId: 9603, saveAs: 0, coordSysType: 4326 },
  transMothodParameter: { ...none, ratitionDifference: 0 },
}

test('the lists offer every system in use by its name and code', async () => {
  const [geographic, projected] = [await service.getGeoCoordSysTypes(), await service.getPrjCoordSysTypes()]
  expect(geographic).toContainEqual({ title: 'WGS 84', value: 4326, area: 'World (by country)' })
  expect(projected).toContainEqual(
    expect.objectContaining({ title: 'NZGD2000 / New Zealand Transverse Mercator 2000', value: 2193 }),
  )
  expect([geographic.length > 500, projected.length > 4000]).toEqual([true, true])
})

test('a plan without a system is told its own, then converted into a new dataset and in its place', async () => {
  await add('Plan', unplaced, [3500000, 5540407.24])
  expect(await service.hasPrjCoordSys('Site', 'Plan')).toBe(false)
  await expect(service.convertDataset(order)).rejects.toMatchObject({ name: 'Unplaced' })
  expect(await service.setPrjCoordSys('Site', 'Plan', 31467)).toBe(true)
  expect([await service.hasPrjCoordSys('Site', 'Plan'), await placeOf('Plan')]).toEqual([
    true,
    [3500000, 5540407.24],
  ])

  const outputDatasetName = await service.getAvailableDatasetNameByDatasource('Site', 'plan')
  expect(outputDatasetName).toBe('plan_1')
  const copy = { ...order, saveAs: 1, outputDatasourceName: 'Site', outputDatasetName }
  // Without numbers, the datum's published place holds.
  expect(await service.convertDataset(copy)).toBe(true)
  expect(await placeOf('plan_1')).toEqual([expect.closeTo(8.99895, 4), expect.closeTo(49.99999, 4)])
  await expect(service.convertDataset(copy)).rejects.toMatchObject({ name: 'Exists' })

  session.replace(newMap())
  session.change((document) => ({ ...document, name: 'Site' }))
  const transMothodParameter = { ...order.transMothodParameter, offsetZ: 1000 }
  expect(await service.convertDataset({ ...order, transMothodParameter })).toBe(true)
  const [, latitude] = (await placeOf('Plan'))!
  expect(latitude).toBeCloseTo(50.006, 2)
  // What an undo would write back lies in the old system.
  expect(session.history.count).toBe(0)
})
