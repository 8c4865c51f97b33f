/*
 * Checks what clipping leaves inside and outside a square area from 0 to 10. A table runs each
 * geometry through both modes, where null means that nothing is left on that side; a last test
 * takes a region larger than the area.
 */
import { beforeAll, expect, test } from 'vitest'
import { clipGeometry } from './clipGeometry'
import { type Geos, geos } from './geos'
import type { Region } from './region'
import type { Geometry, Line } from './types'

/**
 * A closed ring: the first corner is repeated at the end.
 */
const square = (from: number, to: number): Line => [
  [from, from],
  [to, from],
  [to, to],
  [from, to],
  [from, from],
]
const area: Region = { type: 'Polygon', coordinates: [square(0, 10)] }

let engine: Geos
beforeAll(async () => {
  engine = await geos()
})

const line = (...coordinates: Line): Geometry => ({ type: 'LineString', coordinates })
const several = (...coordinates: Line[]): Geometry => ({ type: 'MultiLineString', coordinates })
const inner: Geometry = { type: 'Polygon', coordinates: [square(2, 8), square(4, 5)] }
const around: Geometry = { type: 'Polygon', coordinates: [square(-5, 15)] }

// Heights are interpolated at the cuts: the line climbs from 0 to 20 between x = -5 and 15, so it
// is at 5 where x = 0 and at 15 where x = 10.
test.each<[string, Geometry, inside: Geometry | null, outside: Geometry | null]>([
  ['a point', { type: 'Point', coordinates: [3, 3, 7] }, { type: 'Point', coordinates: [3, 3, 7] }, null],
  [
    'a line through the area, with its heights',
    line([-5, 5, 0], [15, 5, 20]),
    line([0, 5, 5], [10, 5, 15]),
    several(
      [
        [-5, 5, 0],
        [0, 5, 5],
      ],
      [
        [10, 5, 15],
        [15, 5, 20],
      ],
    ),
  ],
  ['a line that ends on the edge', line([5, 5], [10, 5]), line([5, 5], [10, 5]), null],
  ['a region with a hole inside', inner, inner, null],
  ['a region beside', { type: 'Polygon', coordinates: [square(20, 30)] }, null, expect.anything()],
])('%s comes apart at the edges', (_, geometry, inside, outside) => {
  expect(clipGeometry(geometry, area, 'inside', engine)).toEqual(inside)
  expect(clipGeometry(geometry, area, 'outside', engine)).toEqual(outside)
})

test('a region around the area gives all of it, and a hole to what stays outside', () => {
  // Four corners and the repeated first one.
  expect(clipGeometry(around, area, 'inside', engine)?.coordinates[0]).toHaveLength(5)
  // The outer ring and the hole.
  expect(clipGeometry(around, area, 'outside', engine)?.coordinates).toHaveLength(2)
})
