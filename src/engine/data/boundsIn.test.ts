import { expect, test } from 'vitest'
import { webMercator, wgs84 } from '../geometry/crs'
import { boundsIn } from './boundsIn'

const degree = 20037508.342789244 / 180
const newZealand = {
  name: 'NZGD2000 / New Zealand Transverse Mercator 2000',
  definition:
    '+proj=tmerc +lat_0=0 +lon_0=173 +k=0.9996 +x_0=1600000 +y_0=10000000 +ellps=GRS80 +towgs84=0,0,0 +units=m +no_defs',
}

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
  expect([left, right]).toEqual(sides.map((side) => expect.closeTo(side, 0)))
  const mercator = boundsIn(area, crs, webMercator)
  expect([mercator.left, mercator.right].map((x) => x / degree)).toEqual([
    expect.closeTo(left),
    expect.closeTo(right),
  ])
})
