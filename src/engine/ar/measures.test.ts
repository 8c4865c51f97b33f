/*
 * Checks lengths, areas, map places and headings on plain numbers, with no session or camera.
 */
import { Vector3 } from 'three'
import { expect, test } from 'vitest'
import { areaOf, lengthOf } from './measures'
import { metresAround } from './metresAround'
import { headingOf, lensTurn } from './turns'

const far = 100
// The line stays open, so 4 + 3 + 4 gives 11 and not 14, while the area closes itself: 4 × 3 is
// 12.
test.each([
  [
    'on the ground',
    [
      [far, 0, 0],
      [far + 4, 0, 0],
      [far + 4, 0, 3],
      [far, 0, 3],
    ],
  ],
  [
    'on a wall',
    [
      [far, 0, 0],
      [far + 4, 0, 0],
      [far + 4, 3, 0],
      [far, 3, 0],
    ],
  ],
])('a rectangle far from the datum has its true size %s', (_, corners) => {
  const spots = corners.map((corner) => new Vector3(...corner))
  expect([lengthOf(spots), areaOf(spots)]).toEqual([11, 12])
})

// Going 30 m east passes 180 degrees. The longitude is not wrapped there, and so the way back
// finds the same metres.
test('a spot comes back from its place on the map, east of the date line and south of the equator too', () => {
  const around = metresAround({ lon: 179.9999, lat: -45 })
  const place = around.to({ x: 30, z: -40 })
  expect(place.lat).toBeGreaterThan(-45)
  const { x, z } = around.from(place)
  expect([x, z].map((metres) => metres.toFixed(6))).toEqual(['30.000000', '-40.000000'])
})

// `alpha` counts against the clock, so 270 means east, 90. Held across, `alpha` is 0, yet the lens
// looks east because `gamma` tips the phone onto its side.
test.each([
  ['upright', { alpha: 270, beta: 90, gamma: 0 }, 0, 90],
  ['looking down', { alpha: 270, beta: 20, gamma: 0 }, 0, 90],
  ['above the horizon', { alpha: 270, beta: 120, gamma: 0 }, 0, 90],
  ['across', { alpha: 0, beta: 0, gamma: -90 }, 90, 90],
])('a phone held %s knows where it looks', (_, held, side, heading) => {
  expect(headingOf(lensTurn(held, side))).toBeCloseTo(heading, 6)
})
