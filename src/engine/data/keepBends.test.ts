/*
 * Checks `keepBends` on short lines, whose remaining positions are given exactly, and on a long
 * winding one, where the distance of what was left out is measured instead. Both go through
 * `kept`, which lays a line out as flat numbers and reads back what stays.
 */
import { expect, test } from 'vitest'
import { awayFrom } from '../geometry/awayFrom'
import type { Line } from '../geometry/types'
import { keepBends } from './keepBends'

const kept = (line: Line, most: number): Line => {
  // What stands before it stays.
  const at = Float64Array.from([[7, 7], ...line].flat())
  const end = keepBends(at, 2, at.length, most)
  // The end counts the two numbers in front as well: with two positions kept it is 6, and 6 / 2 -
  // 1 = 2.
  return Array.from({ length: end / 2 - 1 }, (_, n) => [at[2 * n + 2]!, at[2 * n + 3]!])
}

test.each<[string, Line, Line]>([
  [
    'goes straight on',
    [
      [0, 0],
      [3, 0.1],
      [6, -0.1],
      [9, 0],
    ],
    [
      [0, 0],
      [9, 0],
    ],
  ],
  [
    'turns off',
    [
      [0, 0],
      [5, 0],
      [5, 5],
    ],
    [
      [0, 0],
      [5, 0],
      [5, 5],
    ],
  ],
  [
    'comes back the way it went',
    [
      [0, 0],
      [4, 0],
      [8, 0],
      [2, 0],
    ],
    [
      [0, 0],
      [8, 0],
      [2, 0],
    ],
  ],
  [
    'comes round to where it began',
    [
      [0, 0],
      [9, 0],
      [9, 9],
      [0, 0],
    ],
    [
      [0, 0],
      [9, 0],
      [9, 9],
      [0, 0],
    ],
  ],
  [
    'hardly leaves its place',
    [
      [0, 0],
      [0.1, 0],
      [0, 0.1],
    ],
    [
      [0, 0],
      [0, 0.1],
    ],
  ],
])('a line that %s keeps what shows it', (_, line, expected) => {
  expect(kept(line, 0.5)).toEqual(expected)
})

test('a winding line passes all that it leaves out, and needs a fraction of it', () => {
  const line: Line = Array.from({ length: 2000 }, (_, n) => [
    n / 10 + 3 * Math.sin(n / 17),
    8 * Math.sin(n / 40) + Math.cos(n / 5),
  ])
  const coordinates = kept(line, 0.2)
  // Measured from all 2000 original positions to the shortened line, so none that was dropped may
  // lie farther off than the 0.2 allowed.
  const farthest = Math.max(...line.map((place) => awayFrom({ type: 'LineString', coordinates }, place)))
  expect(farthest).toBeLessThanOrEqual(0.2)
  expect(coordinates.length).toBeLessThan(line.length / 4)
})
