/*
 * Checks the vertical angle for three proportions of frame, with the camera at 65 degrees along
 * its longer side and a tolerance of 0.05 degrees.
 */
import { expect, test } from 'vitest'
import { shownAngle } from './shownAngle'

const phone = { width: 1080, height: 1920 }
test.each([
  ['a phone upright shows all of its height', { width: 360, height: 640 }, phone, 65],
  ['a lower frame cuts off the top and the bottom', { width: 360, height: 480 }, phone, 51.1],
  ['across, the longer side lies along', { width: 640, height: 360 }, { width: 1920, height: 1080 }, 39.4],
])('%s', (_, frame, picture, angle) => {
  expect(shownAngle(frame, picture, 65)).toBeCloseTo(angle, 1)
})
