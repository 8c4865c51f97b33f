/*
 * Lays a grain down from its stored picture, draws the same square directly on a second sheet, and
 * compares the pixels.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { GrainStamps } from './GrainStamps'
import { PixelSheet } from './PixelSheet'

beforeEach(() => {
  // The sheets construct an ImageData, but `take` reads only the pixel array.
  vi.stubGlobal('ImageData', class {})
})
afterEach(() => vi.unstubAllGlobals())

const tint = { color: 0xff, alpha: 200, beyond: 0, overlap: 1 }

/** A square of this width, as it is drawn by itself. */
const square = (width: number) => (sheet: PixelSheet, x: number, y: number) =>
  sheet.cover(x - width / 2, y - width / 2, x + width / 2, y + width / 2, tint)

// Less half the width, each position is a multiple of 1/8, as 4.5 - 0.375 = 4.125: rounding moves
// nothing, so the pixels can match exactly.
test.each([
  ['within a pixel', 0.75, 4.5, 3.5],
  ['across several', 2.5, 3.125, 4.875],
  ['over the upper left corner', 3, 0.25, -0.5],
  ['over the lower right corner', 3, 7.5, 8.25],
  ['outside', 2, -40, 3],
])('a grain that is laid down %s looks as if it were drawn there', (_, width, x, y) => {
  const [laid, drawn] = [new PixelSheet(8, 8), new PixelSheet(8, 8)]
  new GrainStamps(width, square(width), 1).stamp(laid, x, y)
  square(width)(drawn, x, y)
  expect(laid.take()).toEqual(drawn.take())
})
