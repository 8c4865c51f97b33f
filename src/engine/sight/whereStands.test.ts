/*
 * Checks how the foot of a box becomes metres on the ground, with the lens 1.5 metres above it,
 * and when there is no answer. Results are compared as text with three decimals, so rounding in
 * the trigonometry doesn't matter.
 */
import { expect, test } from 'vitest'
import { lensTurn } from '../ar/turns'
import { whereStands } from './whereStands'

const upright = { width: 480, height: 640 }
const middle = { left: 0.4, right: 0.6, bottom: 0.5 }

/** `alpha` runs against the clock, from north; a phone that is held upright has `beta` 90. */
const held = (alpha: number, beta: number) => lensTurn({ alpha, beta, gamma: 0 }, 0)

// Looking down by 45°, the middle ray runs as far forward as it falls: 1.5 metres.
test.each([
  ['before a lens that looks down by 45°', middle, upright, held(0, 45), { east: 0, south: -1.5 }],
  ['east of one that looks there', middle, upright, held(270, 45), { east: 1.5, south: 0 }],
  // The longer side shows 65°.
  [
    'at the lower edge',
    { ...middle, bottom: 1 },
    upright,
    held(0, 90),
    { east: 0, south: -1.5 / Math.tan((32.5 * Math.PI) / 180) },
  ],
  [
    'at the right edge of a picture that lies across',
    { left: 1, right: 1, bottom: 0.5 },
    { width: 640, height: 480 },
    held(0, 45),
    { east: 1.5 * Math.SQRT2 * Math.tan((32.5 * Math.PI) / 180), south: -1.5 },
  ],
])('a thing stands %s', (_, foot, picture, turn, place) => {
  const { east, south } = whereStands(foot, picture, turn, 1.5)!
  expect([east, south].map((metres) => metres.toFixed(3))).toEqual(
    [place.east, place.south].map((metres) => metres.toFixed(3)),
  )
})

// One degree below level, the ray lands about 86 metres away, beyond the limit of 50; at 100 it
// points upwards and never lands.
test.each([
  ['too far away to tell', held(0, 89)],
  ['in the sky', held(0, 100)],
])('nobody knows where a thing stands whose foot is %s', (_, turn) => {
  expect(whereStands(middle, upright, turn, 1.5)).toBeUndefined()
})
