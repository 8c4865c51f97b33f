/*
 * Checks the boundaries of restingHeight, with thresholds given out of order to cover its sorting.
 */
import { expect, test } from 'vitest'
import { restingHeight } from './restingHeight'

test.each([
  [140, 0],
  [150, 300],
  [450, 300],
  [451, 600],
  [1200, 900],
])('a drawer let go at %d rests at %d', (height, rests) => {
  expect(restingHeight(height, [900, 300, 600])).toBe(rests)
})
