/*
 * Writes three lines straight into the table by SQL, applies the changes that unplacedObjects
 * finds, and reads back what is left. The first has NaN for an x and goes. The second keeps its
 * place, while its height given as 9 is read as 0. The third has no shape at all, which is no
 * reason to take it out.
 */
import { expect, test } from 'vitest'
import { DatasetType } from '../codes/DatasetType'
import { wgs84 } from '../geometry/crs'
import { createDataset } from './defineDataset'
import { eachFeature } from './formats/eachFeature'
import { withDatasource } from './formats/withDatasource'
import { withOddHeights } from './geopackage/testHeights'
import { MemoryHandle } from './storage/MemoryHandle'
import { geometryColumn } from './systemNames'
import { unplacedObjects } from './unplacedObjects'
import { applyChanges } from './writeFeatures'

test('lines that lead nowhere leave a data file, and heights that are no numbers count as none', async () => {
  const line = (x: number, height: number) =>
    withOddHeights({
      type: 'LineString',
      coordinates: [
        [1, 2, 3],
        [x, 2, height],
        [5, 6, 7],
      ],
    })
  const left = await withDatasource(
    new MemoryHandle(),
    (file) => {
      createDataset(file, { name: 'ways', type: DatasetType.LINE, crs: wgs84, fields: [] })
      file.define('ways', (db) => {
        // The order matters: the rows get the ids 1, 2 and 3, and the expectation names 2 and 3.
        for (const shape of [line(Number.NaN, 0), line(3, 9), null])
          db.run(`INSERT INTO ways (${geometryColumn}) VALUES (?)`, [shape])
      })
      applyChanges(file, unplacedObjects(file))
      return [...eachFeature(file, file.table('ways'))].map(({ id, geometry }) => [id, geometry?.coordinates])
    },
    true,
  )
  expect(left).toEqual([
    [
      2,
      [
        [1, 2, 3],
        [3, 2, 0],
        [5, 6, 7],
      ],
    ],
    [3, undefined],
  ])
})
