/*
 * Builds small networks from lines, finds a path between two places and checks how `wayOf` tells
 * it. `wayFrom` does all of this for each test, and `told` cuts the result down to length, road
 * and turn. The cases cover the limits between turns, joining by road name, short ends at corners,
 * and changes of floor.
 */
import { expect, test } from 'vitest'
import type { Line, Position } from '../geometry/types'
import { buildNetwork, type FloorLink, type RoadLine } from './buildNetwork'
import { RoadNetwork } from './RoadNetwork'
import { wayOf } from './wayOf'

/** On a plane in metres, so that every length and turn can be worked out by hand. */
function wayFrom(
  [start, startFloor]: [Position, string?],
  [end, endFloor]: [Position, string?],
  lines: RoadLine[],
  links: FloorLink[] = [],
) {
  // The network and `wayOf` have to agree that positions are metres; read as degrees, the lengths
  // and bends would be wrong.
  const network = new RoadNetwork(buildNetwork({ lines, links, isOnEarth: false }))
  const path = network.path(network.nearest(start, 5, startFloor)!, network.nearest(end, 5, endFloor)!)
  return wayOf(path!, false)
}
const told = (way: ReturnType<typeof wayFrom>) =>
  way.steps.map(({ length, road, turn }) => [length, road, turn])

/**
 * Bends to the left are negative, as `wayOf` counts them.
 */
const [left, right] = [-1, 1]
test.each<[string, number, number]>([
  ['straight on', 5, 0],
  ['half left', 40 * left, 1],
  ['half right', 40 * right, 2],
  ['left', 90 * left, 3],
  ['right', 90 * right, 4],
  ['back left', 140 * left, 5],
  ['back right', 140 * right, 6],
  ['round', 175 * right, 7],
])('%s is told at the end of the road that is left', (_, degrees, turn) => {
  // Degrees run clockwise from north, so x takes the sine and y the cosine: 90 to the right ends
  // at [100, 0].
  const angle = (degrees * Math.PI) / 180
  const there = [100 * Math.sin(angle), 100 * Math.cos(angle)]
  const way = wayFrom(
    [[0, -200]],
    [there],
    [
      {
        positions: [
          [0, -200],
          [0, 0],
        ],
        road: 'Main Street',
      },
      { positions: [[0, 0], there], road: 'Oak Avenue' },
    ],
  )
  expect(told(way)).toEqual([
    [200, 'Main Street', turn],
    [100, 'Oak Avenue', 12],
  ])
  expect(way.length).toBe(300)
})

test('a road is one line however often others meet it, and a kerb at a corner is no turn', () => {
  // The bend of 45 degrees at [100, 0] isn't told, because pieces with the same road name are
  // joined whatever their bend.
  const main: Line = [
    [0, 0],
    [100, 0],
    [101, 1],
    [200, 1],
  ]
  const way = wayFrom(
    [[0, 0]],
    [[150, 81]],
    [
      { positions: main, road: 'Main Street' },
      {
        positions: [
          [50, -50],
          [50, 50],
        ],
        road: 'First',
      },
      // Begins with a metre to the right before it leads to the left.
      {
        positions: [
          [150, 1],
          [150, 0],
          [151, 0],
          [151, 1.5],
          [150, 81],
        ],
        road: 'Oak Avenue',
      },
    ],
  )
  // The first metre alone would be a right turn, 4. Ten metres along, Oak Avenue is at about
  // [150.9, 8], which makes a bend of some 83 degrees to the left, so 3.
  expect(way.steps.map(({ road, turn }) => [road, turn])).toEqual([
    ['Main Street', 3],
    ['Oak Avenue', 12],
  ])
})

test('whoever stands at a corner is not sent around it', () => {
  const corner: RoadLine[] = [
    {
      positions: [
        [0, 0],
        [100, 0],
      ],
      road: 'Main Street',
    },
    {
      positions: [
        [50, 0],
        [50, 80],
      ],
      road: 'Oak Avenue',
    },
  ]
  // The 2 metres along Main Street are less than the 3 that make a step, so they go into Oak
  // Avenue: 2 + 80 = 82.
  expect(told(wayFrom([[48, 0]], [[50, 80]], corner))).toEqual([[82, 'Oak Avenue', 12]])
  // Here the short piece comes last. The step before takes over its turn too, or the way would end
  // with a turn at the corner instead of 12.
  expect(told(wayFrom([[50, 80]], [[48, 0]], corner))).toEqual([[82, 'Oak Avenue', 12]])
})

test('ways without a name are told by their corners, and floors by what leads there', () => {
  const lines = [
    {
      positions: [
        [0, 0],
        [30, 0],
        [30, 20],
        [60, 20],
      ],
      floor: 'F1',
    },
    {
      positions: [
        [60, 20],
        [60, 50],
      ],
      floor: 'F3',
    },
  ]
  // Both ends share one position, so only the floors tell them apart. The name picks the pair of
  // turns: 13 up, 14 down.
  const lift = { from: [60, 20], fromFloor: 'F1', to: [60, 20], toFloor: 'F3', length: 20, name: 'lift' }
  const way = wayFrom([[0, 0], 'F1'], [[60, 50], 'F3'], lines, [lift])
  expect(told(way)).toEqual([
    [30, '', 3],
    [20, '', 4],
    [30, '', 13],
    [30, '', 12],
  ])
  // 30 + 20 + 30 + 30 = 110: the lift's own length of 20 isn't counted.
  expect(way).toMatchObject({ length: 110, steps: [{ floor: 'F1' }, {}, {}, { floor: 'F3' }] })
  // From the lift to the lift: both floors are still there for whoever guides.
  const ride = wayFrom([[60, 20], 'F3'], [[60, 20], 'F1'], lines, [lift])
  // Nothing is walked, so each floor gets a step of length 0. Such short steps are only joined on
  // the same floor, which keeps these two apart.
  expect(ride.steps.map(({ floor, length, turn }) => [floor, length, turn])).toEqual([
    ['F3', 0, 14],
    ['F1', 0, 12],
  ])
})
