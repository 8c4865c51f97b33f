/*
 * Checks `snap` with a reach of 10 against one block that `blockOf` builds from a line with a
 * corner and a single point.
 */
import { expect, test } from 'vitest'
import type { Geometry, Position } from '../geometry/types'
import { blockOf } from './blockOf'
import { snap } from './snap'

const wall: Geometry = {
  type: 'LineString',
  coordinates: [
    [0, 0],
    [100, 0],
    [100, 50],
  ],
}
const tree: Geometry = { type: 'Point', coordinates: [50, 3] }

// [95, 1] lies 1 from the edge and about 5.1 from the corner, yet the corner wins. With id 1
// hidden, [48, 6] falls to the wall.
test.each<[string, Position, number[], Position | null]>([
  ['on a corner rather than on the nearer edge', [95, 1], [], [100, 0]],
  ['on an edge between corners', [30, 4], [], [30, 0]],
  ['on a point', [48, 6], [], [50, 3]],
  ['not on an object that is being edited', [48, 6], [1], [48, 0]],
  ['nowhere beyond reach', [30, 11], [], null],
])('snaps %s', (_, touch, hidden, expected) => {
  const block = blockOf([{ geometry: wall }, { geometry: tree }])
  expect(snap(touch, [{ block, hidden }], 10)).toEqual(expected)
})
