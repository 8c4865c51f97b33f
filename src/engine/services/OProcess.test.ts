/*
 * Runs the coordinate system work against real data code on stores in memory. Before each test a
 * new store, session and service are made and one empty datasource is opened as "Site"; the tests
 * add datasets to it, call the service by alias and dataset name, and read the objects back
 * through the session's data. Expected places are given as numbers, so a wrong datum shift, a
 * swapped axis or a half finished conversion shows in the coordinates.
 */
import { beforeEach, describe, expect, test } from 'vitest'
import { DeviceFiles } from '@/platform/files/DeviceFiles'
import type { FileService } from '@/platform/files/files'
import { memoryStore as memoryFiles } from '@/platform/files/memoryStore'
import type { Remote } from '@/platform/worker/channel'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { DataFiles } from '../data/DataFiles'
import { plainField } from '../data/plainField'
import { memoryStore } from '../data/storage/memoryStore'
import type { DataService } from '../data/types'
import { newMap } from '../document/newMap'
import { sideWorkerIn } from '../edit/testMap'
import { wgs84 } from '../geometry/crs'
import { Systems } from '../geometry/systems/Systems'
import type { CoordinateSystem, Position } from '../geometry/types'
import type { Session } from '../session'
import { createSession } from '../session/createSession'
import { createSideWork } from '../worker/sideWork'
import { createOProcess } from './OProcess'

const path = '/Site.pqb'
const unplaced = { name: '', definition: '' }
let session: Session
let service: ReturnType<typeof createOProcess>

beforeEach(async () => {
  const store = memoryStore()
  session = createSession(new DataFiles(store) as unknown as Remote<DataService>)
  const files = new DeviceFiles(memoryFiles()) as unknown as FileService
  // The side worker works in the same store as the session. With a store of its own,
  // convertDataset couldn't open the datasource that the worker made and take the result home.
  service = createOProcess(
    session,
    createSideWork(session.data, files, () => sideWorkerIn(store)),
  )
  await session.data.createDatasource(path)
  await session.openDatasource('Site', path)
})

const add = (name: string, crs: CoordinateSystem, coordinates: number[]) =>
  session.data.createDataset(path, { name, type: DatasetType.POINT, crs }, [
    { geometry: { type: 'Point', coordinates }, values: {} },
  ])
/**
 * Reads the object with id 1, which is the first one that was added.
 */
const placeOf = async (dataset: string) => {
  const [feature] = await session.data.features({ path, dataset }, [1])
  return feature?.geometry?.coordinates
}
/**
 * Seven parameters that shift nothing; tests spread them and set only the numbers they are about.
 */
const none = { paraNumber: 7, offsetX: 0, offsetY: 0, offsetZ: 0, rotationX: 0, rotationY: 0, rotationZ: 0 }
/**
 * Converts Plan in its place (saveAs 0) to 4326. Tests override single fields and leave this
 * object as it is.
 */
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
  // The lists are split by whether a definition starts with "+proj=longlat". Lower limits are
  // enough here, so a catalogue that grows doesn't break the test.
  expect([geographic.length > 500, projected.length > 4000]).toEqual([true, true])
})

test('a plan without a system is told its own, then converted into a new dataset and in its place', async () => {
  await add('Plan', unplaced, [3500000, 5540407.24])
  expect(await service.hasPrjCoordSys('Site', 'Plan')).toBe(false)
  await expect(service.convertDataset(order)).rejects.toMatchObject({ name: 'Unplaced' })
  expect(await service.setPrjCoordSys('Site', 'Plan', 31467)).toBe(true)
  // Telling a dataset its system changes what its numbers mean, not the numbers.
  expect([await service.hasPrjCoordSys('Site', 'Plan'), await placeOf('Plan')]).toEqual([
    true,
    [3500000, 5540407.24],
  ])

  const outputDatasetName = await service.getAvailableDatasetNameByDatasource('Site', 'plan')
  // Names are compared without regard to case: "plan" is taken by "Plan", so a number is added.
  expect(outputDatasetName).toBe('plan_1')
  const copy = { ...order, saveAs: 1, outputDatasourceName: 'Site', outputDatasetName }
  // Without numbers, the datum's published place holds.
  expect(await service.convertDataset(copy)).toBe(true)
  expect(await placeOf('plan_1')).toEqual([expect.closeTo(8.99895, 4), expect.closeTo(49.99999, 4)])
  // The name is taken since the run above, and refuseTaken rejects it before any side work begins.
  await expect(service.convertDataset(copy)).rejects.toMatchObject({ name: 'Exists' })

  session.replace(newMap())
  // The map is changed before the conversion in place, which must end by clearing the session's
  // history.
  session.change((document) => ({ ...document, name: 'Site' }))
  const transMothodParameter = { ...order.transMothodParameter, offsetZ: 1000 }
  expect(await service.convertDataset({ ...order, transMothodParameter })).toBe(true)
  const [, latitude] = (await placeOf('Plan'))!
  // An offset of 1000 m along the earth's axis moves a point at latitude 50 north by about 1000 ×
  // cos 50° = 643 m, which is nearly 0.006 degrees.
  expect(latitude).toBeCloseTo(50.006, 2)
  // What an undo would write back lies in the old system.
  expect(session.history.count).toBe(0)
})

describe('a dataset that takes another system in its place', () => {
  const wells = { path, dataset: 'Plan' }
  const well = (coordinates: Position) => ({
    geometry: { type: 'Point' as const, coordinates },
    values: { NAME: 'Well' },
  })
  const utm = { ...order, coordSysType: 32632 }
  // Runs after the outer beforeEach, so "Site" is open already. One well has a height and the
  // other has none, and both have to come through.
  beforeEach(async () => {
    const fields = [plainField('NAME', FieldType.TEXT)]
    await session.data.createDataset(path, { name: 'Plan', type: DatasetType.POINT, crs: wgs84, fields }, [
      well([9, 50, 113.5]),
      well([9.5, 50.5]),
    ])
  })
  // The search box is given in degrees whatever system the dataset has, so the same call works
  // before and after a conversion.
  const found = (left: number) =>
    session.data.featuresIn(wells, { left, right: 10, bottom: 49, top: 51 }, wgs84, 9)

  test('keeps heights and values, and is found there', async () => {
    expect(await found(8)).toHaveLength(2)
    await service.convertDataset(utm)
    const [feature] = await session.data.features(wells, [1])
    // Longitude 9 is the central meridian of this UTM zone, where the easting is 500000. The
    // height of 113.5 passes through unchanged.
    const there = [expect.closeTo(500000, 3), expect.closeTo(5538630.703, 2), 113.5]
    expect(feature).toMatchObject(well(there as Position))
    const info = await session.data.dataset(wells)
    // Bounds are those of the new numbers: the well on the central meridian is the western one and
    // gives the left edge.
    expect([info.crs.code, info.bounds?.left]).toEqual([32632, expect.closeTo(500000, 3)])
    // A box from 9.2 degrees leaves out the well at 9 and finds the one at 9.5, so the search goes
    // by the converted places.
    expect((await found(9.2)).map(({ id }) => id)).toEqual([2])
  })

  test('stays as it was when one object has no place there, or one is edited meanwhile', async () => {
    const isUntouched = async () => {
      expect(await placeOf('Plan')).toEqual([9, 50, 113.5])
      expect((await session.data.dataset(wells)).crs.code).toBe(4326)
    }
    // Metres in a dataset of degrees: this object can't be projected, and it alone must stop the
    // conversion of all three.
    const [far] = await session.data.append(wells, [well([500000, 5538630])])
    await expect(service.convertDataset(utm)).rejects.toThrow('no place')
    await isUntouched()
    // A change with nothing after it deletes the object, so that the next attempt can fail only
    // because of the edit.
    const change = {
      dataset: 'Plan',
      id: far!,
      before: { id: far!, ...well([500000, 5538630]) },
      after: null,
    }
    await session.data.apply(path, [change])
    let isEdited = false
    // The first progress report comes after convertDataset has read the revision. An object
    // appended now makes that revision old, and takeShapes refuses the result. The flag keeps
    // later reports from appending more.
    const onProgress = () => {
      if (!isEdited) void session.data.append(wells, [well([10, 51])])
      isEdited = true
    }
    await expect(service.convertDataset(utm, { onProgress })).rejects.toMatchObject({ name: 'Outdated' })
    await isUntouched()
    // Two wells from the start and the one appended meanwhile, which lies on the corner of the
    // box; the far one is gone.
    expect(await found(8)).toHaveLength(3)
  })
})

test('seven numbers and a method lead to another datum, with rotations counted either way', async () => {
  const { code, name, definition } = (await Systems.open()).ofCode(4322)!
  await add('Plan', { code: code!, name, definition }, [4, 55])
  const shifts = { ...none, offsetZ: 4.5, ratitionDifference: 0.219 }
  // The two methods count rotations in opposite directions, so 0.554 with one and -0.554 with the
  // other must lead to the same place.
  for (const [transMothodId, rotationZ, outputDatasetName] of [
    [9606, 0.554, 'Vector'],
    [9607, -0.554, 'Frame'],
  ] as const) {
    const transMothodParameter = { ...shifts, rotationZ }
    await service.convertDataset({
      ...order,
      transMothodId,
      transMothodParameter,
      saveAs: 1,
      outputDatasetName,
    })
    const [longitude, latitude] = (await placeOf(outputDatasetName)) as Position
    // Differences in arc seconds. A turn about the earth's axis adds its whole angle to the
    // longitude; the latitude moves mostly by offsetZ, as 4.5 m × cos 55° is about 2.6 m or 0.08
    // seconds.
    expect([(longitude - 4) * 3600, (latitude - 55) * 3600]).toEqual([
      expect.closeTo(0.554, 3),
      expect.closeTo(0.09, 2),
    ])
  }
  // Three parameters are offsets alone.
  const transMothodParameter = { ...shifts, paraNumber: 3, offsetZ: 0, rotationZ: 9, offsetX: 1e-9 }
  // A rotation of 9 seconds would move the longitude by 0.0025 degrees, far more than seven digits
  // allow, so it must have been left out. The tiny offsetX keeps the three numbers from all being
  // zero and moves nothing that could be measured.
  await service.convertDataset({ ...order, transMothodParameter })
  expect((await placeOf('Plan'))![0]).toBeCloseTo(4, 7)
})

// Nothing is converted here: the numbers are read as if they lay in the system asked about. In
// 25832, for instance, an easting of 3500000 is 3000 km east of the central meridian.
test.each([
  ['UTM in its zone', [500000, 5540000], 32632, false],
  ['metres taken for degrees', [500000, 5540000], 4326, true],
  ['another strip of old maps', [3500000, 5540000], 25832, true],
  ['Cape Town in a German system', [18.4, -33.9], 4314, true],
])('a system far from its area is known: %s', async (_, place, code, isFar) => {
  await add('Plan', unplaced, place as number[])
  expect(await service.isFarFromCoordSys('Site', 'Plan', code as number)).toBe(isFar)
})

test('the text of a file names its system, and a system without a code goes from one dataset to the next', async () => {
  const known =
    'GEOGCS["GCS_WGS_1984",DATUM["D_WGS_1984",SPHEROID["WGS_1984",6378137,298.257223563]],PRIMEM["Greenwich",0],UNIT["Degree",0.0174532925199433]]'
  expect(await service.getCoordSysFromText(known)).toMatchObject({
    coordName: 'WGS 84',
    priCoordSysType: 4326,
  })
  expect(await service.getCoordSysFromText('no system')).toBe(false)
  const own = {
    name: 'Site grid',
    definition: '+proj=tmerc +lat_0=50 +lon_0=9 +x_0=1000 +y_0=2000 +datum=WGS84',
  }
  // Grid has to be there first: a system without a code is looked for by its definition among the
  // datasets of the open datasources. Plan gets the name "Site grid" from there, as the definition
  // doesn't contain it.
  await add('Grid', own, [1000, 2000])
  await add('Plan', unplaced, [1000, 2000])
  await service.setPrjCoordSys('Site', 'Plan', own.definition)
  expect((await session.data.dataset({ path, dataset: 'Plan' })).crs.name).toBe('Site grid')
})
