/*
 * Checks that map positions reach the screen and come back, that a widened picture covers a moved
 * view, and that tipping undoes untipping. The first two tests vary copies of one camera.
 */
import { expect, test } from 'vitest'
import { type Camera, covers, toMap, toScreen, widened } from './camera'
import { greatestSlant, stageSize, tipped, untipped } from './lens'

const camera: Camera = { center: [500_000, 4_000_000], resolution: 2.5, rotation: 0, width: 400, height: 800 }

// 250 m at a resolution of 2.5 are 100 units, counted from the middle at 200, 400; turned by -30
// degrees that gives 200 - 50 and 400 - 86.603.
test.each([
  ['upright', 0, { x: 200, y: 300 }],
  ['turned a quarter clockwise', 90, { x: 300, y: 400 }],
  ['turned back by 30 degrees', -30, { x: 150, y: 313.397 }],
])('a place 250 m north of the middle, %s', (_, degrees, expected) => {
  const turned = { ...camera, rotation: (degrees * Math.PI) / 180 }
  const point = toScreen(turned, [500_000, 4_000_250])
  expect(point.x).toBeCloseTo(expected.x, 3)
  expect(point.y).toBeCloseTo(expected.y, 3)
  expect(toMap(turned, point)[1]).toBeCloseTo(4_000_250, 6)
})

test('a picture serves as long as all of the view lies on it', () => {
  // The margin adds 80 units a side, or 200 m: 210 m east are 84 units, past even the one unit
  // that `covers` tolerates.
  const picture = widened(camera, 0.2)
  const moved = (east: number, more = {}) => ({ ...camera, center: [500_000 + east, 4_000_000], ...more })
  expect(covers(picture, moved(199))).toBe(true)
  expect(covers(picture, moved(210))).toBe(false)
  expect(covers(picture, moved(0, { rotation: 0.5 }))).toBe(false)
  expect(covers(picture, moved(0, { resolution: 4 }))).toBe(false)
})

test('on a map that lies back, every point of the screen has its place on the stage', () => {
  const { width, height } = { width: 390, height: 844 }
  for (const x of [-width / 2, 0, width / 2])
    for (const y of [-height / 2, 100, height / 2]) {
      const flat = untipped({ x, y }, greatestSlant, height)
      const seen = tipped(flat, greatestSlant, height)
      expect([seen.x, seen.y].map((value) => Math.round(value * 1e6) / 1e6)).toEqual([x, y])
      // Stage points count from the middle, so half the enlarged width is the limit.
      expect(Math.abs(flat.x)).toBeLessThanOrEqual((width * stageSize.width) / 2)
      expect(Math.abs(flat.y)).toBeLessThanOrEqual((height * stageSize.height) / 2)
    }
})
