/*
 * Measures lengths and areas on made-up ground whose slope is known, so that the expected numbers
 * follow from the flat ones.
 */
import { expect, test } from 'vitest'
import { groundArea, groundLength } from './groundSize'

/** Metres of a degree at 39.9° north, by the ellipsoid's radii of curvature there. */
const [across, up] = [85_518, 111_024]
const slope = (east: number, north: number) => ({
  step: 10,
  // Slopes are in percent; east of 116.1° the grid has no value.
  heightAt: ([x, y]: number[]) => (x > 116.1 ? Number.NaN : (x * across * east + y * up * north) / 100),
})
const square = [
  [116, 39.9],
  [116.01, 39.9],
  [116.01, 39.91],
  [116, 39.91],
]

test.each([
  ['flat ground', null, 855.18, 949_400],
  ['a slope of 10 % to the east', slope(10, 0), 859.45, 954_100],
  ['a slope along which the line is level', slope(0, 100), 855.18, 1_342_700],
])('measures on %s', (_, ground, length, area) => {
  expect(groundLength(square.slice(0, 2), ground) / length).toBeCloseTo(1, 3)
  expect(groundArea(square, ground) / area).toBeCloseTo(1, 3)
})

test('where the grid ends, the ground falls off no cliff', () => {
  const line = [
    [116.09, 39.9],
    [116.11, 39.9],
  ]
  // Half of the line has no heights. Taken as 0 there, the ground would drop about 44 m within one
  // piece and add some 35 m.
  expect(groundLength(line, slope(0, 0.001))).toBeCloseTo(2 * 855.18, 0)
})
