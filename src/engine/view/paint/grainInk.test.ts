/*
 * Holds the coverage that groundTint works out for many small regions against measured shares,
 * from scattered regions to ones that fill their ground.
 */
import { expect, test } from 'vitest'
import { defaultStyle } from '../../document/defaultStyle'
import { grainInk, groundTint } from './grainInk'
import { inksOf } from './tone'

const { fill, line, ...style } = defaultStyle(0)
const drawnWith = (opacity: number, width: number) =>
  grainInk(
    inksOf({ ...style, fill: { ...fill, opacity }, line: { ...line, width } }, { mode: 0, fixed: {} }),
    1,
  )

/** Shares measured on fine canvases where every single region was drawn, in rows turned by 21°. */
test.each([
  ['without borders', drawnWith(1, 0), 1, 0.25, 0.25],
  ['without borders, close together', drawnWith(1, 0), 1, 0.8, 0.8],
  ['with borders thinner than a pixel', drawnWith(1, 0.12), 0.6, 0.25, 0.72],
  ['far smaller than their borders', drawnWith(1, 0.12), 0.1, 0.0075, 0.2],
  ['with wide borders', drawnWith(0.35, 0.4), 1.3, 0.1, 0.43],
  ['with wide borders, close together', drawnWith(0.35, 0.4), 0.6, 0.5, 1],
  ['that share their borders', drawnWith(0.35, 0.2), 2, 1, 0.75],
])('regions %s cover as much as by drawing them one by one', (_, ink, width, share, measured) => {
  const ground = 4
  // A share of 0.25 with regions 1 pixel wide makes 0.25 * 16 / 1 = 4 of them on the 16 pixels of
  // ground.
  const { alpha, beyond } = groundTint(ink, width, (share * ground ** 2) / width ** 2, ground ** 2)
  // Side by side the grounds reach into each other.
  const covered = 1 - (1 - alpha / 255) ** ((ground + beyond) ** 2 / ground ** 2)
  // Three hundredths of the ground are allowed either way, as the formulas only come near the
  // measured shares.
  expect(Math.abs(covered - measured)).toBeLessThan(0.03)
})
