/*
 * Checks which system a map is pictured in, how the scale limits of its layers follow, and where
 * the picture ends towards the poles. The data service is a stub that tells nothing but a
 * dataset's system.
 */
import { expect, test } from 'vitest'
import { boundsIn } from '../data/boundsIn'
import { newMap } from '../document/newMap'
import type { VectorLayer } from '../document/types'
import { unknownSystem, webMercator, wgs84 } from '../geometry/crs'
import { degree, newZealand } from '../geometry/testGrid'
import { inMercator, withinSquare } from './pictureMaps'

test.each([
  ['data from elsewhere', wgs84, true, webMercator, 1.35],
  ['data that nobody has placed', unknownSystem, true, newZealand, 1],
  ['its own data, taken by their numbers', newZealand, false, webMercator, 1.35],
  ['data from elsewhere, taken by their numbers', wgs84, false, newZealand, 1],
])('a map in a national grid with %s is pictured without losing any', async (_, crs, isMoved, to, factor) => {
  const map = newMap()
  const layer = { kind: 'vector', visible: true, minScale: 10_000, maxScale: 0 } as VectorLayer
  const own = {
    ...{
      ...map,
      crs: newZealand,
      layers: [layer],
      settings: { ...map.settings, dynamicProjection: isMoved },
    },
    view: { ...map.view, center: [1_600_000, 5_321_000] },
  }
  const pictured = await inMercator(own, { dataset: async () => ({ crs }) } as never, () => 'Field.pqb')
  expect(pictured.crs.name).toBe(to.name)
  // At this center Mercator stretches lengths by about 1.35, so a limit of 10 000 becomes about 13
  // 500. A map that keeps its own grid keeps the 10 000.
  expect(pictured.layers[0].minScale / 10_000).toBeCloseTo(factor, 2)
})

test('a picture of the world has room for more than the ice around a pole', () => {
  const world = { left: -180, right: 180, bottom: -89.999, top: 83 }
  const { bottom, top } = withinSquare(boundsIn(world, wgs84, webMercator), webMercator)
  // Counted in degrees along the equator, 83° north lies at about 160 in Mercator and stays, while
  // the bottom runs far past -180 and is cut there.
  expect([bottom / degree, top / degree]).toEqual([expect.closeTo(-180), expect.closeTo(160, 0)])
})
