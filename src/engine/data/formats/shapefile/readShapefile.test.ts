/*
 * Runs whole shapefiles through `readShapefile` into a data file in memory and looks at the
 * features, field types or errors that come out. Shapes come from samples, some with a few bytes
 * overwritten; tables are samples too or are built byte by byte. `taken` joins the two, without an
 * index or a file that names the letters, and hands the filled data file to a callback.
 */
import { readFileSync } from 'node:fs'
import { expect, test } from 'vitest'
import { home } from '../../../../../host/home.mjs'
import { FieldType } from '../../../codes/FieldType'
import { unknownSystem } from '../../../geometry/crs'
import type { DataFile } from '../../DataFile'
import { measuresOf } from '../../geopackage/geometryBlob'
import { MemoryHandle } from '../../storage/MemoryHandle'
import { CachedFile } from '../CachedFile'
import { deviceBytes } from '../deviceBytes'
import { eachFeature } from '../eachFeature'
import { withDatasource } from '../withDatasource'
import { readShapefile } from './readShapefile'

const file = (bytes: Uint8Array) => {
  const handle = new MemoryHandle()
  handle.write(bytes, { at: 0 })
  return new CachedFile(deviceBytes(handle))
}

/**
 * Read anew on each call, so a test may overwrite bytes without changing what other tests get.
 */
const sample = (name: string) => readFileSync(`${home}/journeys/fixtures/data/${name}`)

/** Takes a shapefile in and tells what `look` finds there. */
const taken = <T>(shapes: Uint8Array, table: Uint8Array, look: (into: DataFile) => T) =>
  withDatasource(
    new MemoryHandle(),
    (into) => {
      const parts = new Map([
        ['shp', file(shapes)],
        ['dbf', file(table)],
      ])
      readShapefile(parts, into, 'parcels', unknownSystem, () => {})
      return look(into)
    },
    true,
  )

const featuresIn = (into: DataFile) => [...eachFeature(into, into.table('parcels'))]

test('a shapefile without attribute columns and without an index holds its shapes', async () => {
  const table = new Uint8Array(33 + 2).fill(32)
  // Two rows of one byte each, which says that they aren't deleted; the head ends at once.
  table.set([3, 126, 3, 1, 2, 0, 0, 0, 33, 0, 1, 0])
  table[32] = 13
  expect(await taken(sample('parcels.shp'), table, featuresIn)).toMatchObject([
    { geometry: { type: 'MultiPolygon' }, values: {} },
    { geometry: null, values: {} },
  ])
})

test('measures stay with their positions, and whole letters of a name that was cut', async () => {
  const [line] = await taken(sample('chainage.shp'), sample('chainage.dbf'), featuresIn)
  expect(line).toMatchObject({
    geometry: {
      coordinates: [
        [1, 2, 3],
        [5, 6, 7],
      ],
    },
    values: { 水位高: '一' },
  })
  expect(measuresOf(line!.original!)).toEqual([100, 200.5])
})

/** A table of one column, each sign one byte. */
function tableOf(name: string, type: string, cells: string[], mark = 0): Uint8Array {
  // All cells must be as long as the first, since the table states a single width for the column.
  const width = cells[0]!.length
  const head = Buffer.alloc(32 + 32 + 1)
  head.set([3, 126, 3, 1, cells.length, 0, 0, 0, head.length, 0, width + 1, 0])
  head[29] = mark
  head.write(name + '\0'.repeat(11 - name.length) + type, 32, 'latin1')
  // The next byte, the number of decimals, stays 0, so a column of type N is announced for whole
  // numbers.
  head[32 + 16] = width
  head[64] = 13
  return Buffer.concat([head, Buffer.from(cells.map((cell) => ` ${cell}`).join(''), 'latin1')])
}

// Mark 0x0a is 10, which `tableLetters` knows as 850. In the second case the mark is 0 and the
// cells are plain ASCII, so byte 0x84 in the name is the only trace of old letters.
test.each([
  ['by their mark', 'L\x84nge', ['Stra\xe1e', 'West  '], 0x0a, { Länge: 'Straße' }],
  ['in its name alone', 'L\x84nge', ['Nord  ', 'West  '], 0, { Länge: 'Nord' }],
])('letters older than the browser are read: %s', async (_, name, cells, mark, values) => {
  const [first] = await taken(sample('wells.shp'), tableOf(name, 'C', cells, mark), featuresIn)
  expect(first!.values).toEqual(values)
})

const { INT32, INT64, DOUBLE } = FieldType

// Width and contents decide the type. 2E9 is below 2 ** 31 and stays INT32, 3E9 is above it and
// needs INT64, and 9E99 is beyond 64 bits, which makes the column DOUBLE. The last column is 20
// wide, which alone would mean DOUBLE, but a number of 19 digits that fits into 64 bits makes it
// INT64.
test.each<[string, [string, string], number, unknown[]]>([
  ['whole numbers', ['  12', '****'], INT32, [12, null]],
  ['a decimal number', ['  12', ' 2.5'], DOUBLE, [12, 2.5]],
  ['a comma before the decimals', [' 1,5', '    '], DOUBLE, [1.5, null]],
  ['more than whole numbers can be', ['   1', '9E99'], DOUBLE, [1, 9e99]],
  ['an exponent', ['  12', ' 2E9'], INT32, [12, 2e9]],
  ['an exponent too large for small ones', ['  12', ' 3E9'], INT64, [12, 3e9]],
  ['words for no number', ['       7', '-1.#IND0'], INT32, [7, null]],
  [
    'more digits than decimal numbers keep',
    ['                   1', ' 1234567890123456789'],
    INT64,
    [1, 1234567890123456789n],
  ],
])('a column for whole numbers takes %s', async (_, cells, type, values) => {
  const [field, rows] = await taken(sample('wells.shp'), tableOf('N', 'N', cells), (into) => [
    into.table('parcels').fields[0]!,
    featuresIn(into),
  ])
  expect([field.type, rows.map(({ values }) => values.N)]).toEqual([type, values])
})

test('a point without any place is nowhere; with half of one it stays out', async () => {
  // The first point follows 100 bytes of file head, 8 of record head and 4 of type.
  const [x, y] = [112, 120]
  const wells = sample('wells.shp')
  wells.writeDoubleLE(Number.NaN, x)
  // The second object is left. It keeps its own row of the table, though its id is now 1.
  expect(await taken(wells, sample('wells.dbf'), featuresIn)).toMatchObject([
    { id: 1, values: { DEPTH: 30 } },
  ])
  // The x in this buffer is still no number, so now both are, and the object comes in without a
  // geometry.
  wells.writeDoubleLE(Number.NaN, y)
  expect(await taken(wells, sample('wells.dbf'), featuresIn)).toMatchObject([{ geometry: null }, {}])
})

test('a height that is no number is none, and its object comes in', async () => {
  const shapes = sample('chainage.shp')
  shapes.writeDoubleLE(Number.NaN, 204)
  const [line] = await taken(shapes, sample('chainage.dbf'), featuresIn)
  expect(line!.geometry!.coordinates).toEqual([
    [1, 2, 0],
    [5, 6, 7],
  ])
})

// Byte 156 is the x of the line's first position. No other object gives the file a reach, so the
// whole file is refused instead of the line being counted as left out.
test.each<[string, string, (shapes: Buffer) => void]>([
  [
    'broken-places',
    'a single line with a position that is no number',
    (shapes) => shapes.writeDoubleLE(Number.NaN, 156),
  ],
  ['bodies', 'bodies in place of flat shapes', (shapes) => shapes.writeInt32LE(31, 32)],
])('%s is the reason to refuse %s', async (code, _, change) => {
  const shapes = sample('chainage.shp')
  change(shapes)
  await expect(taken(shapes, sample('chainage.dbf'), () => {})).rejects.toMatchObject({ code })
})
