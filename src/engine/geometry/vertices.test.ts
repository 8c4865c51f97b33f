/*
 * Runs edits of corners on small shapes and compares the coordinates that come out with the
 * expected ones. `nearestVertex` turns a position into the corner that `moveVertex` takes, while
 * `deleteVertex` is told line and vertex directly. The edits run while the table is built, so one
 * that throws fails the whole file, not its own case.
 */
import { expect, test } from 'vitest'
import { addVertex } from './addVertex'
import { deleteVertex } from './deleteVertex'
import { moveVertex } from './moveVertex'
import { nearestVertex } from './nearest'
import type { Geometry } from './types'

const triangle: Geometry = {
  type: 'Polygon',
  coordinates: [
    [
      [0, 0],
      [8, 0],
      [0, 8],
      [0, 0],
    ],
  ],
}
const square: Geometry = {
  type: 'Polygon',
  coordinates: [
    [
      [0, 0],
      [8, 0],
      [8, 8],
      [0, 8],
      [0, 0],
    ],
  ],
}
const road: Geometry = {
  type: 'LineString',
  coordinates: [
    [0, 0],
    [8, 0],
  ],
}
/**
 * Shares its first piece with `triangle`, so an edit in place would reach both shapes.
 */
const two: Geometry = {
  type: 'MultiPolygon',
  coordinates: [
    triangle.coordinates,
    [
      [
        [20, 0],
        [28, 0],
        [28, 8],
        [20, 0],
      ],
    ],
  ],
}

// [1, 1] is nearest to [0, 0], which the ring holds twice: both must move or it opens. [0, 3] lies
// on the closing edge, so it goes in before the repeated corner.
test.each<[string, Geometry, Geometry['coordinates']]>([
  [
    'the first corner of a ring moves with its last',
    moveVertex(square, nearestVertex(square, [1, 1]), [-2, -2]),
    [
      [
        [-2, -2],
        [8, 0],
        [8, 8],
        [0, 8],
        [-2, -2],
      ],
    ],
  ],
  [
    'a corner of the second piece moves alone',
    moveVertex(two, nearestVertex(two, [27, 9]), [29, 9]),
    [
      two.coordinates[0],
      [
        [
          [20, 0],
          [28, 0],
          [29, 9],
          [20, 0],
        ],
      ],
    ] as Geometry['coordinates'],
  ],
  [
    'a new corner goes into the nearest edge',
    addVertex(triangle, [0, 3]),
    [
      [
        [0, 0],
        [8, 0],
        [0, 8],
        [0, 3],
        [0, 0],
      ],
    ],
  ],
  [
    'without its first corner a ring is still closed',
    deleteVertex(square, { line: 0, vertex: 0 }),
    [
      [
        [8, 0],
        [8, 8],
        [0, 8],
        [8, 0],
      ],
    ],
  ],
  ['a ring keeps three corners', deleteVertex(triangle, { line: 0, vertex: 1 }), triangle.coordinates],
  ['a line keeps two ends', deleteVertex(road, { line: 0, vertex: 1 }), road.coordinates],
])('%s', (_, changed, coordinates) => {
  expect(changed.coordinates).toEqual(coordinates)
})
