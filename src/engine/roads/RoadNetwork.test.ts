/*
 * Checks route finding on small road plans, mostly in plain metres so that lengths can be added up
 * by hand. A plan is built, packed to bytes and unpacked before it is asked for ways, so a failing
 * length can come from any of those steps as well as from the search. Positions first go through
 * `nearest`, because `path` and `distances` take places on edges, not coordinates.
 */
import { expect, test } from 'vitest'
import type { Line } from '../geometry/types'
import { buildNetwork, type NetworkPlan, type RoadLine } from './buildNetwork'
import { packNetwork, unpackNetwork } from './Network'
import { type Path, RoadNetwork } from './RoadNetwork'
import { testStreets } from './testStreets'

/** A square A B C D of 100 m, whose side from D to C bulges to 150 m; a road E F far from it. */
const [a, b, c, d, e, f] = [
  [0, 0],
  [100, 0],
  [100, 100],
  [0, 100],
  [500, 0],
  [600, 0],
]
/**
 * Height of the bulge's tip above the side: about 55.9, so that each half is √(50² + 55.9²) = 75 m
 * long.
 */
const far = Math.sqrt(75 ** 2 - 50 ** 2)
const square: RoadLine[] = [
  { positions: [a, b], road: 'South' },
  { positions: [b, c], road: 'East' },
  { positions: [a, d], road: 'West' },
  { positions: [d, [50, 100 + far], c], road: 'North' },
  { positions: [e, f] },
]
/** Through its file: that is how everybody gets one. */
const inMetres = (plan: NetworkPlan) => new RoadNetwork(unpackNetwork(packNetwork(buildNetwork(plan))))
const plane = (lines: RoadLine[]) => inMetres({ lines, isOnEarth: false })
const roadsOf = (path: Path | null) => path?.stretches.map(({ road }) => road)

test('finds the shortest way, around what is closed and along one-way roads only forwards', () => {
  const network = plane(square)
  const at = (position: number[]) => network.nearest(position, 5)!
  // Barriers are snapped like the ends. One at a corner closes the node there for all its roads;
  // one inside an edge blocks just that edge.
  const path = (from: number[], to: number[], ...closed: number[][]) =>
    network.path(at(from), at(to), closed.map(at))

  expect(path(a, c)).toMatchObject({ length: 200 })
  expect(roadsOf(path(a, c))).toEqual(['South', 'East'])
  expect(path(a, c, b)!.length).toBeCloseTo(250)
  // East is blocked halfway while both its corners stay open, so the way is West and North: 100 +
  // 150.
  expect(path(a, c, [100, 50])!.length).toBeCloseTo(250)
  expect(path(a, e)).toBeNull()
  expect(path(a, c, b, d)).toBeNull()
  // On one road, also past the closed place in its middle.
  expect(path([20, 0], [80, 0])!.length).toBeCloseTo(60)
  // Round the whole square: 20 to B, 100 East, 150 North, 100 West, then 20 from A.
  expect(path([80, 0], [20, 0], [50, 0])!.length).toBeCloseTo(390)
  expect(network.distances(at(a), [b, c, e].map(at))).toEqual([100, 200, Infinity])

  const oneWay = plane(square.map((line) => ({ ...line, isOneWay: line.road === 'East' })))
  // `low` stands at C and `high` at B; East runs from B to C.
  const [low, high] = [c, b].map((place) => oneWay.nearest(place, 5)!)
  expect(oneWay.path(high, low)!.length).toBeCloseTo(100)
  // Against East there is no way, so it goes round by North, West and South: 150 + 100 + 100.
  expect(oneWay.path(low, high)!.length).toBeCloseTo(350)
  expect(oneWay.distances(low, [high])[0]).toBeCloseTo(350)
})

test.each<[string, Line, number]>([
  [
    'crosses',
    [
      [50, -50],
      [50, 50],
    ],
    100,
  ],
  [
    'ends on it',
    [
      [50, 0],
      [50, 50],
    ],
    100,
  ],
  [
    'stops a hand short of it',
    [
      [50, 0.4],
      [50, 50],
    ],
    99.6,
  ],
  [
    'reaches a hand over it',
    [
      [50, -0.4],
      [50, 50],
    ],
    100,
  ],
])('a road meets another that %s', (_, positions, length) => {
  const network = plane([{ positions: [a, b] }, { positions }])
  const path = network.path(network.nearest(a, 1)!, network.nearest([50, 50], 1)!)
  // With 0 digits a difference below half a metre passes. The plan sets no tolerance, so the usual
  // 0.5 m applies and closes the 0.4 m gaps.
  expect(path!.length).toBeCloseTo(length, 0)
})

test('a road stays apart from one that passes a metre away, and few roads far apart take no room', () => {
  const apart = plane([
    { positions: [a, b] },
    {
      positions: [
        [50, 1],
        [50, 50],
      ],
    },
  ])
  // Both places are found, so null means that the 1 m gap, wider than the tolerance, was left
  // open.
  expect(apart.path(apart.nearest(a, 0.1)!, apart.nearest([50, 50], 0.1)!)).toBeNull()
  const wide = plane([
    { positions: [a, b] },
    {
      positions: [
        [9e6, 9e6],
        [9e6, 9000001],
      ],
    },
  ])
  expect(wide.nearest([9e6, 9e6], 1)!.away).toBe(0)
})

test('tells true metres on the earth, and where along its road a place lies', () => {
  const town = inMetres({ lines: testStreets })
  const start = town.nearest([10.001, 50.0001], 20)!
  expect(start).toMatchObject({ road: 'Main Street', floor: '' })
  expect(start.away).toBeCloseTo(11.12, 2)
  // The place is 11.12 m off the street, just outside this limit.
  expect(town.nearest([10.001, 50.0001], 11)).toBeNull()
  const { length, stretches } = town.path(start, town.nearest([10.005, 50.004], 20)!)!
  expect(length).toBeCloseTo(731.7, 1)
  expect(stretches.map((one) => Number(one.length.toFixed(2)))).toEqual([286.78, 444.92])
  expect(stretches[0].positions[1]).toEqual(stretches[1].positions[0])
})

test('floors meet only where a lift joins them', () => {
  const lines = ['F1', 'F2'].map((floor) => ({ positions: [a, b], floor }))
  const lift = { from: [50, 0], fromFloor: 'F1', to: [50, 0], toFloor: 'F2', length: 8, name: 'Lift' }
  const house = inMetres({ lines, links: [lift], isOnEarth: false })
  const path = house.path(house.nearest(a, 1, 'F1')!, house.nearest(b, 1, 'F2')!)!
  // 50 m to the lift, 8 for the lift itself and 50 m on the other floor.
  expect(path.length).toBe(108)
  expect(path.stretches[1]).toMatchObject({ road: 'Lift', fromFloor: 'F1', toFloor: 'F2', length: 8 })
  // A floor that the network does not know gives null, even though roads lie at that very
  // position.
  expect(house.nearest(a, 1, 'B1')).toBeNull()
  const stairless = inMetres({ lines, isOnEarth: false })
  expect(stairless.path(stairless.nearest(a, 1, 'F1')!, stairless.nearest(b, 1, 'F2')!)).toBeNull()
})

test('a file that is no whole network is refused', () => {
  const bytes = packNetwork(buildNetwork({ lines: square, isOnEarth: false }))
  for (const broken of [bytes.slice(0, 400), new TextEncoder().encode('ways')])
    expect(() => unpackNetwork(broken)).toThrow(/road network/)
})
