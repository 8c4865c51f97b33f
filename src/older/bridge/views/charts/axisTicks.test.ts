/*
 * Checks the ticks for positive, mixed and negative values, and that zeros or no values still give
 * two ticks.
 */
import { expect, test } from 'vitest'
import { axisTicks } from './axisTicks'

test.each([
  { values: [3, 7], ticks: [0, 2, 4, 6, 8] },
  { values: [-3, 1200], ticks: [-500, 0, 500, 1000, 1500] },
  { values: [-0.3, -0.1], ticks: [-0.3, -0.2, -0.1, 0] },
  { values: [0, 0], ticks: [0, 0.5] },
  { values: [], ticks: [0, 0.5] },
])('an axis for $values', ({ values, ticks }) => {
  expect(axisTicks(values)).toEqual(ticks)
})
