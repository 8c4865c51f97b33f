/*
 * Checks lengths, areas and azimuths of longitudes and latitudes against fixed numbers, each row
 * with a tolerance of its own. The measuring runs while the table is built, so the test body only
 * compares two numbers.
 */
import { expect, test } from 'vitest'
import { azimuth } from './azimuth'
import { lineLength } from './lineLength'
import { regionArea } from './regionArea'

const corners = [
  [116.39, 39.9],
  [116.4, 39.9],
  [116.4, 39.91],
  [116.39, 39.91],
]

test.each([
  ['one leg', lineLength(corners.slice(0, 2)), 855.2, 0.1],
  ['two legs', lineLength(corners.slice(0, 3)), 1965.5, 0.1],
  [
    'a hundredth of a degree along the equator',
    lineLength([
      [0, 0],
      [0.01, 0],
    ]),
    1113.194908,
    1e-6,
  ],
  [
    'across the date line',
    lineLength([
      [179.995, 0],
      [-179.995, 0],
    ]),
    1113.194908,
    1e-6,
  ],
  ['an area', regionArea({ type: 'Polygon', coordinates: [[...corners, corners[0]]] }), 949465, 1],
  [
    'an area without its hole',
    regionArea({
      type: 'Polygon',
      coordinates: [
        [...corners, corners[0]],
        [
          [116.392, 39.902],
          [116.394, 39.902],
          [116.394, 39.904],
          [116.392, 39.902],
        ],
      ],
    }),
    949465 * 0.98,
    5,
  ],
  ['due east', azimuth([0, 0], [0.01, 0]), 90, 1e-9],
  ['due west', azimuth([0, 0], [-0.01, 0]), 270, 1e-9],
])('%s', (_, measured, expected, tolerance) => {
  expect(Math.abs(measured - expected)).toBeLessThan(tolerance)
})
