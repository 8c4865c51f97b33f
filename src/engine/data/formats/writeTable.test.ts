/*
 * Writes a one-object dataset as MIF, DXF or shapefile and checks the result. `written` stores the
 * object in memory, describes its table, has the library write it and answers the first file made
 * as text, which the tests search or compare. They share one library, loaded beforehand; each call
 * has storage of its own.
 */
import { beforeAll, expect, test } from 'vitest'
import { DatasetType } from '../../codes/DatasetType'
import { FieldType } from '../../codes/FieldType'
import { wgs84 } from '../../geometry/crs'
import type { Geometry } from '../../geometry/types'
import { createDataset } from '../defineDataset'
import { withOddHeights } from '../geopackage/testHeights'
import { plainField } from '../plainField'
import { MemoryHandle } from '../storage/MemoryHandle'
import { geometryColumn } from '../systemNames'
import { deviceBytes } from './deviceBytes'
import { Library } from './Library'
import { nameColumns } from './mif/columnNames'
import { withDatasource } from './withDatasource'
import { describeTable, tableFormats, writeTable } from './writeTable'

let library: Library
beforeAll(async () => {
  library = await Library.load()
})

/** Answers the first file that becomes of objects with a long whole number each. `shape`: as another program has stored it. */
async function written(
  kind: string,
  names: string[],
  geometry: Geometry,
  number: bigint,
  shape?: Uint8Array,
): Promise<string> {
  const stored = new MemoryHandle()
  const fields = names.map((name) => plainField(name, FieldType.INT64))
  const values = Object.fromEntries(names.map((name) => [name, number]))
  const described = await withDatasource(
    stored,
    (file) => {
      const multiPoint = geometry.type === 'MultiPoint'
      createDataset(file, { name: 'made', type: DatasetType.POINT, crs: wgs84, fields, multiPoint })
      file.write((writer) => writer.insert(file.table('made'), { id: 0, geometry, values }))
      // Set after the insert, so that the table holds these very bytes instead of an encoding of
      // `geometry`.
      if (shape) file.db.run(`UPDATE made SET ${geometryColumn} = ?`, [shape])
      // Describing can change the stored table too, as when it mends heights, so it comes before
      // `writeTable` reads the same bytes.
      return describeTable(file, file.table('made'), tableFormats[kind]!)
    },
    true,
  )
  // Each path is an index as text, so "3" leads back to `free[3]`. The writer gets a copy of the
  // list, and taking from that shifts nothing here.
  const free = Array.from({ length: 8 }, (_, number) => ({ path: `${number}`, handle: new MemoryHandle() }))
  const [made] = writeTable(library, kind, deviceBytes(stored), described.text, 'blocks', [...free])
  const { handle } = free[Number(made!.path)]!
  if (described.names.size > 0) nameColumns(handle, described.names)
  const bytes = new Uint8Array(handle.getSize())
  handle.read(bytes, { at: 0 })
  return new TextDecoder().decode(bytes)
}

const point: Geometry = { type: 'Point', coordinates: [1, 2] }

// The bound for MIF is 2^53. Below it, 2^40 is described as Real with 16 digits, and two more
// places make Decimal(18,0). Above it, 2^60 becomes a text of the greatest width, 254.
test.each<[string, bigint, string[], string[]]>([
  ['in a type that older programs know', 2n ** 40n, ['A'], ['A Decimal(18,0)']],
  ['as texts, where digits would be lost', 2n ** 60n, ['A'], ['A Char(254)']],
  [
    'under their own names',
    1n,
    ['水位', 'Höhe über Grund', 'ID'],
    ['水位  Decimal(18,0)', 'Höhe_über_Grund Decimal(18,0)', 'ID Decimal(18,0)'],
  ],
])('long whole numbers go into a MIF file %s', async (_, number, names, columns) => {
  const head = await written('mif', names, point, number)
  expect(head.match(/(?<=^ {2})\S.*\)$/gm)).toEqual(columns)
})

test('objects of several points go into a drawing point by point, whatever it is called', async () => {
  const points: Geometry = {
    type: 'MultiPoint',
    coordinates: [
      [1, 2],
      [3, 4],
    ],
  }
  expect((await written('dxf', ['A'], points, 1n)).match(/^POINT$/gm)).toHaveLength(2)
})

test.each(['shp', 'dxf'])('a height that is no number is 0 in a %s file', async (kind) => {
  const high: Geometry = { type: 'Point', coordinates: [1, 2, 9] }
  // The 9 is overwritten in the table, so a match with height 0 shows the mending.
  const made = await written(kind, ['A'], high, 1n, withOddHeights(high))
  expect(made).toBe(await written(kind, ['A'], { type: 'Point', coordinates: [1, 2, 0] }, 1n))
})
