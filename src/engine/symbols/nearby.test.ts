/*
 * Checks both ways of shortening a long line: `nearby` cuts it into pieces, `spared` drops
 * positions but keeps it whole.
 */
import { expect, test } from 'vitest'
import { nearby, spared } from './drawLine'

test('of a line that runs far beyond the picture only the near pieces are drawn, their pattern in step', () => {
  // Across the picture, far away, and back again below.
  const points = [-1e6, 50, 1e6, 50, 1e6, 80, -1e6, 80]
  const pieces = nearby({ points, start: 0, end: 4 }, 100, 100, 10)
  // The second piece starts after 2,000,000 + 30 + 999,890 units of line.
  expect(
    pieces.map(({ points, before }) => [Array.from(points).map(Math.round), Math.round(before!)]),
  ).toEqual([
    [[-10, 50, 110, 50], 999_990],
    [[110, 80, -10, 80], 2_999_920],
  ])
})

test('a line inside stays whole', () => {
  const points = [10, 10, 50, 50, 90, 10]
  expect(nearby({ points, start: 0, end: 3 }, 100, 100, 10)).toEqual([
    { points, start: 0, end: 3, before: 0 },
  ])
})

test('a long line keeps only what makes a difference in the picture, and stays one line', () => {
  const away = [-20, 40, -500, 300, -900, -800, -30, 60]
  const points = [10, 50, ...away, 10, 70, 10.2, 70.2, 50, 70]
  const { points: kept } = spared({ points, start: 0, end: points.length / 2 }, 100, 100, 10)
  // Two positions went because they share the left side with `-30, 60`; `10.2, 70.2` lies within
  // half a unit of the one before.
  expect(Array.from(kept)).toEqual([10, 50, -20, 40, -30, 60, 10, 70, 50, 70])
})
