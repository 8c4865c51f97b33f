/*
 * Builds a data file in memory, adds two views to it with raw SQL behind the back of `DataFiles`,
 * and drives the first of them through listing, drawing, records, copying, refused writes and
 * removal. Both ways in share one store, so the file has to be closed on one side before the other
 * opens it. Each step changes what the next ones expect: the well deleted midway is missing from
 * every later count.
 */
import { expect, test, vi } from 'vitest'
import { DatasetType } from '../codes/DatasetType'
import { FieldType } from '../codes/FieldType'
import { wgs84 } from '../geometry/crs'
import { DataFiles } from './DataFiles'
import { plainField } from './plainField'
import type { DataHandle } from './storage/DataHandle'
import { memoryStore } from './storage/memoryStore'
import { StoredDatabase } from './storage/StoredDatabase'

const path = '/Site.pqb'
const deep = { path, dataset: 'Deep wells' }

/** Other programs register a view as they do a table, and seldom say how far it reaches. */
const register = (name: string, from: string) => `
CREATE VIEW "${name}" AS SELECT ${from};
INSERT INTO gpkg_contents (table_name, data_type, identifier, srs_id) VALUES ('${name}', 'features', '${name}', 4326);
INSERT INTO gpkg_geometry_columns VALUES ('${name}', 'ovGeometry', 'POINT', 4326, 0, 0);`

test("another program's view is drawn, read and copied like a table, but never written to", async () => {
  const store = memoryStore(new Map<string, DataHandle>())
  const data = new DataFiles(store)
  await data.createDatasource(path)
  await data.openDatasource(path)
  const fields = [plainField('DEPTH', FieldType.INT32)]
  // The ids expected below start at 1 in this order, so `wells[2]` is object 3, at x 3 with depth
  // 30.
  const wells = [1, 2, 3].map((x) => ({
    geometry: { type: 'Point' as const, coordinates: [x, 50] },
    values: { DEPTH: x * 10 },
  }))
  await data.createDataset(path, { name: 'Wells', type: DatasetType.POINT, crs: wgs84, fields }, wells)
  await data.closeDatasource(path)
  const stored = await StoredDatabase.open(store, path)
  // Depths are 10, 20 and 30, so the view keeps objects 2 and 3 under their own ids.
  stored.db.script(register(deep.dataset, 'OvID AS id, ovGeometry, DEPTH FROM Wells WHERE DEPTH > 10'))
  // SQLite accepts a view that calls an unknown function and fails only when it is read. Opening
  // must warn about it and leave it out, not fail as a whole.
  stored.db.script(register('Odd', 'OvID AS id, TheirOwn(ovGeometry) AS ovGeometry FROM Wells'))
  await stored.close()

  const warned = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { datasets } = await data.openDatasource(path)
  expect(datasets.map(({ name }) => name)).toEqual(['Wells', deep.dataset])
  expect(warned).toHaveBeenCalledWith(expect.stringContaining('Odd'))
  // The registration gave no extent, so these bounds have to come from the two points themselves.
  const bounds = { left: 2, bottom: 50, right: 3, top: 50 }
  expect(datasets[1]).toMatchObject({ type: DatasetType.POINT, count: 2, bounds })
  const all = { bounds: { left: 0, bottom: 0, right: 9, top: 90 }, crs: wgs84, pixel: 0.001 }
  expect([...(await data.view(deep, all)).ids]).toEqual([2, 3])
  expect((await data.records(deep, { page: 0, size: 9, filter: 'DEPTH DESC' })).rows).toEqual([
    [3, 30],
    [2, 20],
  ])
  const [copy] = await data.copyDatasets(path, [deep.dataset], path)
  // The copy numbers its objects anew: wells 2 and 3 become 1 and 2, so id 2 now holds `wells[2]`.
  expect(await data.features({ path, dataset: copy! }, [2])).toEqual([{ id: 2, ...wells[2] }])

  // The deletion goes to the table, yet the view must follow: its count of ids drops to one and
  // its right edge from 3 to 2.
  await data.apply(path, [{ dataset: 'Wells', id: 3, before: { id: 3, ...wells[2]! }, after: null }])
  expect([...(await data.view(deep, all)).ids]).toEqual([2])
  expect((await data.dataset(deep)).bounds).toEqual({ ...bounds, right: 2 })

  const refused = [
    data.append(deep, wells),
    data.setValues(deep, 2, { DEPTH: 5 }),
    data.addField(deep, plainField('NEW', FieldType.TEXT)),
  ]
  for (const work of refused) await expect(work).rejects.toMatchObject({ name: 'ReadOnly' })
  await data.deleteDataset(path, deep.dataset)
  expect((await data.datasource(path)).datasets.map(({ name }) => name)).toEqual(['Wells', copy])
  // Removing the view leaves its table alone: three wells less the one deleted above.
  expect((await data.dataset({ path, dataset: 'Wells' })).count).toBe(2)
  await data.closeDatasource(path)
})
