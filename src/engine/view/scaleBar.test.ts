/*
 * Builds a turned camera over a place in each system and checks the bar measured through its
 * centre. The length comes from the ground, not from map units, so Mercator gives a shorter title
 * at 60 degrees.
 */
import { expect, test } from 'vitest'
import { newMap } from '../document/newMap'
import { transformer, wgs84 } from '../geometry/crs'
import { Systems } from '../geometry/systems/Systems'
import { type Camera, toMap } from './camera'
import { resolutionAt } from './projection'
import { scaleBar } from './scaleBar'
import type { ScreenPoint } from './types'

const systems = await Systems.open()

// At 1:5,000 on the equator 100 layout units span about 132 m; the round length below is 100 m, so
// the bar is 100 * 100 / 132.3 = 75.6 wide.
test.each([
  ['Mercator near the equator', 3857, [0, 0], 5000, '100 m', 75.6],
  // On paper the same, but a metre of the ground is twice as long there.
  ['Mercator at 60 degrees', 3857, [10, 60], 5000, '50 m', 75.5],
  ['UTM', 32650, [117, 40], 1_000_000, '20 km', 75.6],
  ['degrees', 4326, [0, 0], 500, '10 m', 75.6],
])('a round length on the ground: %s', (_, code, place, scale, title, width) => {
  const crs = systems.ofCode(code)!
  const center = transformer(wgs84, crs)?.(place) ?? place
  const camera: Camera = {
    center,
    resolution: resolutionAt(scale, crs),
    rotation: 0.3,
    width: 390,
    height: 844,
  }
  const view = { size: () => camera, toMap: (point: ScreenPoint) => toMap(camera, point), scale: () => scale }
  const bar = scaleBar(view, { ...newMap(), crs })
  expect(bar).toMatchObject({ scale: 1 / scale, title })
  expect(bar.width).toBeCloseTo(width, 0)
})
