/*
 * Checks that geometries survive encoding and decoding, and that their boxes can be read without
 * the geometry at hand. One blob is built by hand in a layout that encodeGeometry doesn't write,
 * and another is cut off in the middle.
 */
import { expect, test } from 'vitest'
import type { Geometry } from '../../geometry/types'
import { decodeGeometry, encodeGeometry, storedBounds } from './geometryBlob'

const ring = [
  [0, 0],
  [4, 0],
  [4, 3],
  [0, 0],
]
const hole = [
  [1, 0.5],
  [2, 0.5],
  [2, 1],
  [1, 0.5],
]

// The collections have two or more parts, since decodeGeometry turns one with a single part into
// the plain shape.
test.each<Geometry>([
  { type: 'Point', coordinates: [8.25, -50] },
  { type: 'Point', coordinates: [8.25, -50, 112.5] },
  { type: 'MultiPoint', coordinates: ring },
  { type: 'LineString', coordinates: ring.map(([x, y]) => [x!, y!, 7]) },
  { type: 'MultiLineString', coordinates: [ring, hole] },
  { type: 'Polygon', coordinates: [ring, hole] },
  { type: 'MultiPolygon', coordinates: [[ring, hole], [hole]] },
])('$type comes back as it was', (geometry) => {
  const blob = encodeGeometry(geometry, 4326)
  expect(decodeGeometry(blob)).toEqual(geometry)
  const isPoint = geometry.type === 'Point'
  expect(storedBounds(blob)).toEqual(
    isPoint ? { left: 8.25, bottom: -50, right: 8.25, top: -50 } : { left: 0, bottom: 0, right: 4, top: 3 },
  )
})

test('reads what older and other writers do: big-endian, no box, heights marked by the highest bit', () => {
  // 8 bytes of header, 9 for byte order, kind and count, then two positions of three doubles. The
  // byte order at index 8 stays 0, which means big-endian.
  const blob = new Uint8Array(8 + 9 + 2 * 24)
  const view = new DataView(blob.buffer)
  blob.set([0x47, 0x50, 0, 0])
  view.setUint32(9, 0x80000002)
  view.setUint32(13, 2)
  ;[1, 2, 30, 4, 5, 60].forEach((number, index) => {
    view.setFloat64(17 + index * 8, number)
  })
  const coordinates = [
    [1, 2, 30],
    [4, 5, 60],
  ]
  expect(decodeGeometry(blob)).toEqual({ type: 'LineString', coordinates })
  expect(storedBounds(blob)).toEqual({ left: 1, bottom: 2, right: 4, top: 5 })
})

test('a geometry cut short is damaged, not wrong', () => {
  const blob = encodeGeometry({ type: 'LineString', coordinates: ring }, 0)
  // The first position starts at byte 49, after 40 of header and 9 of start and count. The cut at
  // 60 leaves its x whole and breaks its y.
  expect(() => decodeGeometry(blob.subarray(0, 60))).toThrow(expect.objectContaining({ name: 'Damaged' }))
})
