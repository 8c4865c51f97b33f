/*
 * Checks that a box keeps its width when it crosses the 180° line on its way into another system.
 * An area from 170° to 190° has to come out as just that, not as a ring from -170° to 170°.
 */
import { expect, test } from 'vitest'
import { webMercator, wgs84 } from '../geometry/crs'
import { degree, newZealand } from '../geometry/testGrid'
import { boundsIn } from './boundsIn'

test.each([
  ['wider than the world', webMercator, [-195 * degree, 195 * degree], [-195, 195]],
  ['west of the line', webMercator, [170 * degree, 179 * degree], [170, 179]],
  ['east of the line', webMercator, [-179 * degree, -170 * degree], [-179, -170]],
  ['across the line', webMercator, [170 * degree, 190 * degree], [170, 190]],
  ['across the line in degrees', wgs84, [-190, -170], [-190, -170]],
  ['with islands behind the line', newZealand, [1_600_000, 2_500_000], [173, 183.7]],
])('an area %s is as wide in another system', (_, crs, [from, to], sides) => {
  const bottom = crs === newZealand ? 5_100_000 : 0
  const area = { left: from, right: to, bottom, top: bottom + 1 }
  const { left, right } = boundsIn(area, crs, wgs84)
  // Precision 0 lets a side be off by less than half a degree.
  expect([left, right]).toEqual(sides.map((side) => expect.closeTo(side, 0)))
  const mercator = boundsIn(area, crs, webMercator)
  expect([mercator.left, mercator.right].map((x) => x / degree)).toEqual([
    expect.closeTo(left),
    expect.closeTo(right),
  ])
})
