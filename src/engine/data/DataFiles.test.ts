import { expect, test } from 'vitest'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { wgs84 } from '../geometry/crs'
import { DataFiles } from './DataFiles'
import { memoryStore } from './storage/memoryStore'
import type { Field } from './types'

const field = (name: string, type: Field['type'], more: Partial<Field> = {}): Field => ({
  name,
  caption: name,
  type,
  length: 0,
  required: false,
  defaultValue: null,
  system: false,
  ...more,
})

const path = '/Quorvi/Site.pqb'

test('what is written is there after closing', async () => {
  const data = new DataFiles(memoryStore())
  await data.createDatasource(path, 'Label')
  await data.openDatasource(path)
  const wells = { path, dataset: 'Wells "1"' }
  await data.createDataset(path, {
    name: wells.dataset,
    type: DatasetType.POINT,
    crs: wgs84,
    fields: [field('NAME', FieldType.TEXT), field('N', FieldType.INT64)],
  })
  const big = 9007199254740993n
  const ids = await data.apply(path, [
    {
      dataset: wells.dataset,
      id: 0,
      before: null,
      after: { id: 0, geometry: { type: 'Point', coordinates: [8, 50] }, values: { NAME: "O'Hara", N: big } },
    },
  ])
  expect(ids).toEqual([1])
  await data.closeDatasource(path)
  const info = await data.openDatasource(path)
  expect(info).toMatchObject({
    description: 'Label',
    datasets: [{ name: wells.dataset, count: 1, crs: wgs84 }],
  })
  expect(info.datasets[0]!.bounds).toEqual({ left: 8, bottom: 50, right: 8, top: 50 })
  expect(await data.features(wells, [1])).toEqual([
    { id: 1, geometry: { type: 'Point', coordinates: [8, 50] }, values: { NAME: "O'Hara", N: big } },
  ])
  const page = await data.records(wells, { page: 0, size: 10, filter: "NAME like 'o%'" })
  expect(page).toMatchObject({ total: 1, rows: [[1, "O'Hara", big]] })
})
