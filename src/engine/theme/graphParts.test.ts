/*
 * Measures the pieces of graphs: areas must follow the shares, and every form must stay finite and
 * within bounds.
 */
import { expect, test } from 'vitest'
import { graphParts } from './graphParts'
import { type GraphForm, graphForms } from './types'

/**
 * Half the sum of cross products; the remainder leads from the last corner back to the first.
 */
function areaOf(points: number[]): number {
  let sum = 0
  for (let n = 0; n < points.length; n += 2) {
    const [x, y] = [points[(n + 2) % points.length]!, points[(n + 3) % points.length]!]
    sum += points[n]! * y - x * points[n + 1]!
  }
  return Math.abs(sum) / 2
}

/** The area that each field takes. */
const areas = (form: GraphForm, shares: number[], whole = 1) => {
  const all = shares.map(() => 0)
  // Rims, sides and lids carry `light` and are left out. The outline has field −1, which is no
  // place in the list.
  for (const { field, points, light } of graphParts[form](shares, 100, whole))
    if (!light) all[field]! += areaOf(points)
  return all
}

test('slices and columns are as large as their shares', () => {
  for (const form of ['pie', 'pie3d', 'ring', 'stackBar', 'stackBar3d', 'bar', 'bar3d'] as const) {
    const [one, none, three] = areas(form, [0.2, 0, 0.6])
    expect(three! / one!, form).toBeCloseTo(3, 1)
    expect(none, form).toBe(0)
  }
})

test.each(graphForms)(
  '%s: no graph is greater than the greatest, and none breaks on a single field',
  (form) => {
    for (const shares of [[1], [1, 0.5, 0.2], [0.3, 0.3, 0.4, 1, 0.1]]) {
      const points = graphParts[form](shares, 100, 1).flatMap((part) => part.points)
      expect(points.length).toBeGreaterThan(0)
      expect(points.every(Number.isFinite)).toBe(true)
      // The span mixes x and y, so a column 100 high also adds its reach to the right.
      expect(Math.max(...points) - Math.min(...points)).toBeLessThan(170)
    }
  },
)
