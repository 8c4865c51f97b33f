/*
 * Checks roofs over rings at height 10 with a rise of 3, by the heights along the walls and by the
 * slopes seen from above.
 */
import { expect, test } from 'vitest'
import type { Position } from '../geometry/types'
import { pitchedRoof } from './pitchedRoof'

const at = (...corners: [number, number][]): Position[] => corners.map(([x, y]) => [x, y, 10])

test.each([
  ['a long house', at([0, 0], [20, 0], [20, 8], [0, 8]), [7, 7, 10, 7, 7, 10]],
  // Two corners on one place have no direction, and must not become the narrowest side.
  ['a corner that comes twice', at([0, 0], [20, 0], [20, 0], [20, 8], [0, 8]), [7, 7, 7, 10, 7, 7, 10]],
])('the roof of %s has its ridge along the middle, and gables below it', (_, ring, heights) => {
  const { planes, edge } = pitchedRoof(ring, 3)
  // The ridge runs at y = 4, so corners 4 away from it lie at 7, and each gable adds a point at
  // 10.
  expect(edge.map(([, , z]) => Math.round(z * 10) / 10)).toEqual(heights)
  expect(planes.map(([plane]) => plane.filter(([, y]) => y === 4).length)).toEqual([2, 2])
})

test('an annex goes on below the slope of its house', () => {
  const ring = at([0, 0], [20, 0], [20, 8], [12, 8], [12, 12], [6, 12], [6, 8], [0, 8])
  const { planes, edge } = pitchedRoof(ring, 3)
  // With the annex the strip is 12 wide and its ridge at y = 6: corners at y = 8 lie at 9, the
  // outermost at 7.
  expect(Math.min(...edge.map(([, , z]) => z))).toBeCloseTo(7)
  // Nothing is covered twice, and nothing is left open.
  const area = ([plane]: Position[][]) =>
    Math.abs(
      plane.reduce((sum, [x, y], n) => {
        const [nextX, nextY] = plane[(n + 1) % plane.length]
        return sum + (x * nextY - nextX * y) / 2
      }, 0),
    )
  expect(planes.reduce((sum, plane) => sum + area(plane), 0)).toBeCloseTo(20 * 8 + 6 * 4)
})
