/*
 * Pins down the box that `menuPlace` returns for touches in different parts of a high and a low
 * screen, with exact numbers for each side it can choose.
 */
import { expect, test } from 'vitest'
import { type MenuPlace, menuPlace } from './menuPlace'

/**
 * A point at y = 400 would need 400 + 250 + 20 = 670 below, more than 600, so the box goes above,
 * to 400 - 10 - 250 = 140.
 */
const measures = { screen: { width: 1000, height: 600 }, width: 200, height: 250, gap: 10 }

test.each<[string, { x: number; y: number } | undefined, MenuPlace]>([
  ['without a point, in the middle', undefined, { left: 400, top: 175, width: 200 }],
  ['below', { x: 100, y: 100 }, { left: 100, top: 100, width: 200, marginTop: 20 }],
  ['below, at the right edge', { x: 900, y: 100 }, { left: 710, top: 100, width: 200, marginTop: 20 }],
  ['above', { x: 100, y: 400 }, { left: 90, top: 140, width: 200, marginBottom: 20 }],
  ['above, at the right edge', { x: 900, y: 400 }, { left: 710, top: 140, width: 200, marginBottom: 20 }],
])('%s', (_, point, place) => {
  expect(menuPlace(measures, point)).toEqual(place)
})

// With a height of 300 neither side has the 270 needed. At y = 265 the top is 265 + 10 - 250 = 25;
// at y = 150 it would be negative and becomes 0.
test.each<[string, { x: number; y: number }, MenuPlace]>([
  ['beside', { x: 100, y: 150 }, { left: 120, top: 0, width: 200, marginRight: 20 }],
  ['beside, at the right edge', { x: 900, y: 265 }, { left: 710, top: 25, width: 200, marginRight: 20 }],
])('on a low screen %s', (_, point, place) => {
  expect(menuPlace({ ...measures, screen: { width: 1000, height: 300 } }, point)).toEqual(place)
})
