/*
 * Takes colours from HSV to RGB and back by way of a place in the triangle, and checks that places
 * outside it land on its edge.
 */
import { expect, test } from 'vitest'
import { colorHex } from '@/utils/dataUtil'
import { hsvOf, rgbOf } from './hsv'
import { inTriangle, triangleColor } from './places'

test.each([
  ['red', 0, 1, 1, '#ff0000'],
  ['yellow', 60, 1, 1, '#ffff00'],
  ['a dark blue', 220, 0.75, 0.8, '#3366cc'],
  ['white', 0, 0, 1, '#ffffff'],
  ['black', 0, 0, 0, '#000000'],
])('%s is where its finger was', (_, h, s, v, text) => {
  const rgb = rgbOf({ h, s, v })
  expect(colorHex(rgb)).toBe(text)
  // White and black have no hue, so `hsvOf` falls back to 0, the hue in their rows.
  const { h: hue, ...rest } = hsvOf(rgb)
  expect(hue).toBeCloseTo(h)
  const touched = triangleColor(inTriangle(rest))
  expect(colorHex(rgbOf({ h: hue, ...touched }))).toBe(text)
})

// Left of the triangle the share of black is held at 0, so v is 1; s, about 0.45 there, isn't
// compared.
test.each([
  ['above', { x: 0, y: -3 }, { s: 1, v: 1 }],
  ['left below', { x: -3, y: 1.6 }, { s: 0, v: 1 }],
  ['right below', { x: 3, y: 1.6 }, { v: 0 }],
  ['left', { x: -0.9, y: -0.4 }, { v: 1 }],
])('a finger that leaves the triangle %s stays at its edge', (_, place, color) => {
  const touched = triangleColor(place)
  for (const [name, value] of Object.entries(color)) expect(touched[name as 's' | 'v']).toBeCloseTo(value)
})
