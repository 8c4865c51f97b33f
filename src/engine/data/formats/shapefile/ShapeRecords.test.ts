/*
 * Turns geometries into GeoPackage blobs, has `ShapeRecords` make shapefile records of them, and
 * reads those back with a small decoder of its own. Each case gives a shape type, a geometry and
 * what the decoder must find. Expected rings tell the direction as well as the places, since
 * positions are compared in order.
 */
import { expect, test } from 'vitest'
import type { Geometry, Line } from '../../../geometry/types'
import { encodeGeometry } from '../../geopackage/geometryBlob'
import { ShapeRecords } from './ShapeRecords'

/**
 * Up, to the right and back: the sum in `runsClockwise` is −81, and below zero means clockwise.
 */
const right: Line = [
  [0, 0],
  [0, 9],
  [9, 9],
  [0, 0],
]
const left = right.toReversed()
const flat: Line = [
  [1, 2],
  [3, 4],
]

/** The type, then the parts of a record with their positions. */
function read(record: Uint8Array | undefined): unknown {
  if (!record) return undefined
  const view = new DataView(record.buffer, record.byteOffset, record.byteLength)
  const type = view.getInt32(0, true)
  const positions = (at: number, count: number) =>
    Array.from({ length: count }, (_, i) => [0, 8].map((n) => view.getFloat64(at + i * 16 + n, true)))
  if (type === 0) return [type]
  if (type === 1) return [type, positions(4, 1)]
  // The box takes bytes 4 to 36, so the count follows at 36 and the positions at 40.
  if (type === 8) return [type, positions(40, view.getInt32(36, true))]
  const [parts, all] = [
    view.getInt32(36, true),
    positions(44 + view.getInt32(36, true) * 4, view.getInt32(40, true)),
  ]
  const starts = Array.from({ length: parts }, (_, n) => view.getInt32(44 + n * 4, true))
  // The last part has no next start, so its slice runs to the end.
  return [type, ...starts.map((start, n) => all.slice(start, starts[n + 1]))]
}

test.each<[string, number, Geometry | null, unknown]>([
  ['a point', 1, { type: 'Point', coordinates: [1, 2] }, [1, [[1, 2]]]],
  ['several points', 8, { type: 'MultiPoint', coordinates: flat }, [8, flat]],
  ['several lines', 3, { type: 'MultiLineString', coordinates: [flat, left] }, [3, flat, left]],
  ['a region that runs the wrong way', 5, { type: 'Polygon', coordinates: [left] }, [5, right]],
  [
    'regions with a hole',
    5,
    { type: 'MultiPolygon', coordinates: [[right, right], [left]] },
    [5, right, left, right],
  ],
  ['an object without a shape', 5, null, [0]],
  ['heights, which others know', 1, { type: 'Point', coordinates: [1, 2, 3] }, undefined],
])('%s becomes a record of a shapefile', (_, type, geometry, record) => {
  const shape = geometry ? encodeGeometry(geometry, 4326) : new Uint8Array()
  expect(read(new ShapeRecords(type).of(shape))).toEqual(record)
})
