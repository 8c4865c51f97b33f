/*
 * Lays one road at a time beside a straight street and checks which position, if one at all, is
 * added to its end.
 */
import { expect, test } from 'vitest'
import type { Line } from '../geometry/types'
import { joinDeadEnds } from './joinDeadEnds'

const street: Line = [
  [0, 0],
  [200, 0],
]

test.each<[string, Line, Line]>([
  [
    'stops at the kerb',
    [
      [100, 60],
      [100, 5],
    ],
    [[100, 0]],
  ],
  [
    'turns on the spot where it has arrived',
    [
      [100, 60],
      [100, 5],
      [102, 7],
      [101, 5],
    ],
    [[101, 0]],
  ],
  [
    'runs beside it',
    [
      [20, 5],
      [100, 5],
    ],
    [],
  ],
  [
    'reaches over it',
    [
      [100, 60],
      [100, -5],
    ],
    [],
  ],
  [
    'ends on it',
    [
      [100, 60],
      [100, 0],
    ],
    [],
  ],
  [
    'ends in a garden',
    [
      [100, 60],
      [100, 12],
    ],
    [],
  ],
  [
    'goes on after a gap',
    [
      [300, 0],
      [205, 0],
    ],
    [[200, 0]],
  ],
])('a road that %s', (_, positions, more) => {
  // Without an earth the numbers are metres. The street must come back unchanged: after the gap,
  // its end at 200 is already met, so it isn't led on to 205 in turn.
  const joined = joinDeadEnds([{ positions }, { positions: street }], false)
  expect(joined.map((line) => line.positions)).toEqual([[...positions, ...more], street])
})
