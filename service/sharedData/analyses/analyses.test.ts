/*
 * Checks the analyses on four points whose results can be worked out by hand: three close together
 * with the values 1, 2 and 3, and one about four kilometres away with 6. Orders pass through
 * readOrder, so its defaults and refusals are tested along with the calculations.
 */
import { expect, test } from 'vitest'
import type { Region } from '@/engine/geometry/region'
import { aggregateInMesh, aggregateInRegions } from './aggregate'
import { asMap } from './asMap'
import { density } from './density'
import { readOrder } from './readOrder'

/** Some kilometres off the equator a web map hardly stretches anything. */
const points = { x: [1020, 1030, 1030, 5020], y: [10, 15, 15, 10], values: [1, 2, 3, 6] }
/**
 * What a test says comes last and replaces these defaults. The only field is age, so a weight by
 * another name must be refused.
 */
const order = (said: object = {}) => readOrder({ meshSize: 20, areaUnit: 'SquareMeter', ...said }, ['age'])
const sum = (values: number[]) => values.reduce((all, value) => all + value, 0)

// Density times the area of a cell, summed over the cells, must give back 1 + 2 + 3 + 6 = 12. A
// hexagon 20 wide covers 20 times its row height of 17.32, about 346.
test.each([
  ['squares', 0, 0, 400],
  ['squares under a bell', 0, 1, 400],
  ['hexagons', 1, 0, 400 * Math.sin(Math.PI / 3)],
  ['hexagons under a bell', 1, 1, 400 * Math.sin(Math.PI / 3)],
])('density in %s holds as much as the points do', (_, meshType, analystMethod, area) => {
  const { values, middles } = density(points, order({ meshType, analystMethod }), () => {})
  expect(sum(values) * area).toBeCloseTo(12, 0)
  expect(middles).toHaveLength(2 * values.length)
})

test.each([
  ['count', [3, 1]],
  ['max', [3, 6]],
  ['min', [1, 6]],
  ['average', [2, 6]],
  ['sum', [6, 6]],
  ['variance', [2 / 3, 0]],
  ['stdDeviation', [Math.sqrt(2 / 3), 0]],
] as const)('cells know the %s of their points', (statistic, values) => {
  // The near points share one cell and the far one has its own, in the order in which points first
  // reach them. The variance of 1, 2 and 3 is (1 + 0 + 1) / 3.
  const found = aggregateInMesh(points, order({ meshSize: 100 }), statistic).values
  for (const [n, value] of values.entries()) expect(found[n]).toBeCloseTo(value)
})

/**
 * Every test point has a y between -50 and 50, so left and right alone decide what lies inside.
 */
const square = (left: number, right: number): Region => ({
  type: 'Polygon',
  coordinates: [
    [
      [left, -50],
      [right, -50],
      [right, 50],
      [left, 50],
      [left, -50],
    ],
  ],
})

// Houses hold two of the four points, too few beside the four of the others. The town is a single
// region and ranks last. Plots have three regions with points and districts two, as the third is
// empty, so districts win with 1 + 2 + 3 and 6.
test('districts divide the points, not the whole town, houses or an empty field', () => {
  const town = [square(0, 9000)]
  const houses = [square(1010, 1025), square(5010, 5030)]
  const plots = [square(1010, 1025), square(1025, 1040), square(5010, 5030)]
  const districts = [square(0, 2000), square(4000, 6000), square(7000, 8000)]
  const { values, regions } = aggregateInRegions(points, [town, houses, plots, districts], 'sum')
  expect(values).toEqual([6, 6])
  expect(regions?.[0]?.[0]?.slice(0, 4)).toEqual([0, -50, 2000, -50])
  expect(() => aggregateInRegions(points, [[square(7000, 8000)]], 'sum')).toThrow('No point')
})

// In the first case 30, the upper end, joins the last class instead of opening a fourth.
test.each([
  ['as many classes as wanted', { rangeCount: 3 }, [0, 10, 20, 30], 3, [0, 1, 2, 2]],
  ['fewer for few different values', { rangeMode: 'QUANTILE' }, [1, 1, 1, 7], 2, [0, 0, 0, 1]],
  ['one for a single value', {}, [4, 4], 1, [0, 0]],
])('a result has %s', (_, said, values, colors, classes) => {
  const map = asMap('Trees', { values, corners: [0, 0], middles: [0, 0] }, order(said))
  expect(map.colors).toHaveLength(colors)
  expect(map.classes).toEqual(classes)
})

// The last case names something that every plain object inherits, so a bare lookup in a table of
// schemes would find it.
test.each([
  { meshSize: 'wide' },
  { radius: -1 },
  { weight: 'secret', statisticModes: 'sum' },
  { weight: 'age', statisticModes: 'add' },
  { colorGradientType: 'constructor' },
])('an order that no form writes is refused: %o', (said) => expect(() => order(said)).toThrow())
