/*
 * Checks that one datasource counts as contained in another only while each of its marks has an
 * unchanged counterpart there. Both begin with the same two marks; then one of them gets a third
 * and later an edit, and the answer is checked after each step.
 */
import { expect, test } from 'vitest'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { DataFiles } from '../data/DataFiles'
import { plainField } from '../data/plainField'
import { memoryStore } from '../data/storage/memoryStore'
import { wgs84 } from '../geometry/crs'
import { isAmongMarks } from './isAmongMarks'

test('marks are among others only while each of them is exactly as it was', async () => {
  const data = new DataFiles(memoryStore())
  const [came, present] = ['/Came.pqb', '/Own.pqb'] as const
  const mark = (x: number, name: string) => ({
    geometry: { type: 'Point' as const, coordinates: [x, 50] },
    values: { name },
    text: name,
  })
  const spec = {
    name: 'Marks',
    type: DatasetType.CAD,
    crs: wgs84,
    fields: [plainField('name', FieldType.TEXT)],
  }
  for (const path of [came, present]) {
    await data.createDatasource(path)
    await data.openDatasource(path)
    await data.createDataset(path, spec, [mark(8, 'gate'), mark(9, 'pump')])
  }
  const own = { path: present, dataset: 'Marks' }
  await data.append(own, [mark(10, 'later')])
  expect(await isAmongMarks(data, came, present)).toBe(true)
  // The third mark has no counterpart in the other file, so the order of the arguments matters.
  expect(await isAmongMarks(data, present, came)).toBe(false)
  // This has to hit a mark that both have: editing the added one would leave the answer true.
  await data.setValues(own, 2, { name: 'well' })
  expect(await isAmongMarks(data, came, present)).toBe(false)
  // Both are open as before.
  expect((await data.datasource(present)).datasets).toHaveLength(1)
})
