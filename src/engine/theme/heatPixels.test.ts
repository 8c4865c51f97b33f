/*
 * Checks the spread of heat around a point and the colours it turns into.
 */
import { expect, test } from 'vitest'
import { heatColors, warmth, warmthOfOne } from './heatPixels'

test('a point warms all around it alike, no farther than its reach, and loses nothing', () => {
  const size = 61
  const counts = new Float32Array(size * size)
  const at = (x: number, y: number) => (30 + y) * size + 30 + x
  counts[at(0, 0)] = 2
  // A reach of 15 gives a half window of 5, and three runs of it end 15 cells out: 14 is warm, 16
  // is not.
  const heats = warmth(counts, size, size, 15)
  expect(heats[at(0, 0)]! / warmthOfOne(15)).toBeCloseTo(2, 1)
  expect(heats[at(9, 0)]).toBeCloseTo(heats[at(0, -9)]!, 6)
  expect([heats[at(14, 0)]! > 0, heats[at(16, 0)]! < 1e-6]).toEqual([true, true])
  expect(heats.reduce((sum, heat) => sum + heat)).toBeCloseTo(2, 3)
})

test('heat runs from nothing through the colours, and the last one takes its weight', () => {
  const ramp = heatColors(
    [
      [0, 0, 255],
      [255, 0, 0],
    ],
    { blur: 1, weight: 0.5 },
  )
  const hex = (share: number) => ramp[Math.round(share * 511)]!.toString(16)
  // At 0.25 the place between both colours is about 0.5, hence 7f each; alpha is 220, or dc.
  expect([hex(0), hex(0.25), hex(0.5), hex(1)]).toEqual(['ff0000', 'dc7f007f', 'dc0000ff', 'dc0000ff'])
})
