/*
 * Checks that an unreadable shape and a self-crossing one leave the other objects of a dataset
 * intact when it is clipped. Both data files live in memory: one is read, the other takes what is
 * left.
 */
import { expect, test } from 'vitest'
import { DatasetType } from '../codes/DatasetType'
import { DataFile } from '../data/DataFile'
import { createDataset } from '../data/defineDataset'
import { memoryStore } from '../data/storage/memoryStore'
import { wgs84 } from '../geometry/crs'
import type { Line } from '../geometry/types'
import { clipDatasets } from './clipDatasets'

test('shapes that are cut short or cross themselves cost no other object', async () => {
  const store = memoryStore()
  const [from, into] = await Promise.all(
    ['from.pqb', 'into.pqb'].map(async (path) => {
      await DataFile.create(store, path, '')
      return DataFile.open(store, path, false)
    }),
  )
  createDataset(from, { name: 'Parcels', type: DatasetType.REGION, crs: wgs84 })
  const square: Line = [
    [0, 0],
    [4, 0],
    [4, 4],
    [0, 4],
    [0, 0],
  ]
  // Its diagonals cross at (2, 2), right on the left edge of the clip ring.
  const bow: Line = [
    [0, 0],
    [4, 4],
    [4, 0],
    [0, 4],
    [0, 0],
  ]
  from.write((writer) => {
    for (const ring of [square, bow, square])
      writer.insert(from.table('Parcels'), {
        id: 0,
        geometry: { type: 'Polygon', coordinates: [ring] },
        values: {},
      })
  })
  // Sixty bytes are too few for five vertices of two doubles each, so decoding the first square
  // has to fail.
  from.db.run('UPDATE Parcels SET ovGeometry = substr(ovGeometry, 1, 60) WHERE OvID = 1')

  const leftOut: number[] = []
  const ring: Line = [
    [2, -1],
    [9, -1],
    [9, 9],
    [2, 9],
    [2, -1],
  ]
  await clipDatasets({
    ...{ from, into, names: ['Parcels'], tell() {}, hand() {}, leaveOut: (count) => leftOut.push(count) },
    order: { ring, crs: wgs84, cuts: [{ side: 'inside', isExact: true, filter: '' }] },
  })
  // The bow and the second square remain; `leaveOut` is called once, with 1 for the shortened
  // blob.
  expect([into.info(into.table('Parcels')).count, leftOut]).toEqual([2, [1]])
})
