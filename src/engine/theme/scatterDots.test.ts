/*
 * Checks the scattering of dots on a ring-shaped region whose outline can be made finer or coarser
 * while its id and box stay the same. Dots are compared as strings, so "the same dot" means
 * exactly equal coordinates.
 */
import { expect, test } from 'vitest'
import type { Position } from '../geometry/types'
import { blockOf } from '../view/blockOf'
import { scatterDots } from './scatterDots'

/** A round lake with an island, drawn with so many corners. */
function lake(corners: number) {
  const ring = (radius: number) =>
    Array.from({ length: corners + 1 }, (_, n): Position => {
      // The step from n = 0 to n = corners goes once round, so the last corner closes the ring.
      const angle = (2 * Math.PI * n) / corners
      return [radius * Math.cos(angle), radius * Math.sin(angle)]
    })
  return blockOf([{ geometry: { type: 'Polygon', coordinates: [ring(100), ring(40)] } }])
}
const box = Float64Array.of(-100, -100, 100, 100)
const dots = (corners: number, count: number) => {
  const places = scatterDots(lake(corners), box, Uint32Array.of(count))
  return Array.from({ length: places.length / 2 }, (_, n) => `${places[2 * n]} ${places[2 * n + 1]}`)
}

test('dots lie in their region, and stay when the scale simplifies its outline or their number grows', () => {
  const fine = dots(1000, 500)
  expect(fine).toHaveLength(500)
  for (const dot of fine) {
    const [x, y] = dot.split(' ').map(Number) as [number, number]
    expect(Math.hypot(x, y)).toBeGreaterThan(39.9)
    expect(Math.hypot(x, y)).toBeLessThan(100)
  }
  // With 20 corners the sides come in to about 98.8 of the radius 100, so a few dots near the rim
  // are lost and others take their places.
  const coarse = new Set(dots(20, 500))
  expect(fine.filter((dot) => coarse.has(dot)).length).toBeGreaterThan(460)
  expect(dots(1000, 900).slice(0, 500)).toEqual(fine)
})
