/*
 * Turns the plan's shapes, and a countryside made up by arithmetic, into one flat list of paint
 * orders. Later orders cover earlier ones, so the list runs from far fields through blocks, water,
 * streets and rails to the shadows. Shapes read from the plan are in degrees already and pass
 * through `linesOf`; points written here are in the plan's metres and go through `toDegrees`
 * first.
 */
import type { Position } from '@/engine/geometry/types'
import { downstream, upstream } from './ground'
import type { PaintOrder } from './paint'
import { chance, type Plan, type Shape } from './plan'

/**
 * Serves both the plan's land and the made-up fields. A `use` in the plan's land has to be a key
 * here, as the cast in `groundOrders` checks nothing at run time.
 */
const crops = {
  wheat: '#cdb877',
  maize: '#8ea75a',
  rape: '#d8c94f',
  beet: '#7f9f55',
  pasture: '#9fb86c',
  meadow: '#a5bd73',
  wood: '#5d7a48',
  park: '#8fb465',
  green: '#a0b777',
  square: '#d5c8b2',
} as const
type Crop = keyof typeof crops

/** What grows in rows. */
const inRows = ['wheat', 'maize', 'rape', 'beet']

/** Ground between the houses, by the zone of the block. */
const yards: Record<string, string> = {
  old: '#c8bba6',
  town: '#b3b795',
  row: '#a9b584',
  villa: '#9db873',
  industry: '#b9b6ac',
  harbour: '#b9b6ac',
  square: '#d5c8b2',
  park: crops.park,
}

const roads = {
  main: { road: '#8b8c8d', walk: '#c6c1b5' },
  street: { road: '#96979a', walk: '#c9c4b8' },
  lane: { road: '#b5aa9b', walk: '#c4b9a8' },
}

const water = '#587f8c'

/** The town and the land around it as a picture of the ground, the lowest order first. Lines are in degrees. */
export function groundOrders({ read, toDegrees, toMetres }: Plan): PaintOrder[] {
  // Roads on bridges stay out of the picture. The class of the others has to be a key of `roads`,
  // or reading its colours fails.
  const streets = read('roads').filter(({ values }) => values.bridge !== 1)
  const classOf = ({ values }: Shape) => roads[values.class as keyof typeof roads]
  const line = (places: Position[]) => [places.map(toDegrees)]
  // Main roads that go on from the town to the west, east, south and north. They end 1000 m beyond
  // the `Land` picture, so their ends stay out of sight.
  const far = [
    {
      places: [
        [-6500, 1050],
        [-2500, 1190],
        [-60, 1215],
      ],
      width: 15,
    },
    {
      places: [
        [3060, 1265],
        [5000, 1180],
        [9500, 1380],
      ],
      width: 15,
    },
    {
      places: [
        [1990, -60],
        [2200, -900],
        [1900, -2600],
        [2300, -6000],
      ],
      width: 15,
    },
    {
      places: [
        [1560, 2560],
        [1700, 3000],
        [1500, 3700],
        [1900, 5200],
        [1700, 8500],
      ],
      width: 12,
    },
  ]
  const tracks = [
    ...read('rails').map(({ geometry }) => linesOf(geometry)),
    line([
      [-6500, 700],
      [-2600, 480],
      [-60, 600],
    ]),
    line([
      [3060, 330],
      [5200, 60],
      [9500, 340],
    ]),
  ]
  // The pavements of all streets come before all carriageways, so that at a crossing no pavement
  // runs over the other street. A street 10 m wide gets a stroke of 11 m and one of 6.8 m over it,
  // which leaves 2.1 m of pavement on either side. The river's bank works likewise: the water
  // covers the inner half of its 7 m stroke.
  return [
    ...farLand(toDegrees),
    ...[upstream, downstream].flatMap((course) => [
      { lines: line(course), stroke: '#8d9f66', width: 62 },
      { lines: line(course), stroke: water, width: 36 },
    ]),
    ...far.flatMap(({ places, width }) => [
      { lines: line(places), stroke: roads.main.walk, width: width + 2 },
      { lines: line(places), stroke: roads.main.road, width: width - 2 },
    ]),
    ...read('land').flatMap(({ geometry, values }, n): PaintOrder[] => {
      const lines = linesOf(geometry)
      const use = values.use as Crop
      const fill = { lines, fill: crops[use] }
      if (!inRows.includes(use)) return [fill]
      // Rows lie 5, 6 or 7 m apart by the shape's place in the list, so neighbours in the list
      // differ.
      return [fill, { lines, hatch: { angle: directionOf(lines[0]!), gap: 5 + (n % 3), color: '#00000014' } }]
    }),
    ...read('blocks').map(({ geometry, values }) => ({
      lines: linesOf(geometry),
      fill: yards[String(values.zone)] ?? '#b0b58f',
    })),
    ...read('parcels').map(({ geometry, values }, n) => ({
      lines: linesOf(geometry),
      fill: ['house', 'flats'].includes(String(values.use))
        ? ['#8fb06333', '#b7c58a33', '#7f9d5533'][n % 3]!
        : '#00000000',
      stroke: '#5f7a4766',
      width: 0.7,
    })),
    ...read('river').flatMap(({ geometry }) => [
      { lines: linesOf(geometry), stroke: '#b3a988', width: 7 },
      { lines: linesOf(geometry), fill: water },
    ]),
    ...read('paths').map(({ geometry }) => ({ lines: linesOf(geometry), stroke: '#cdbd98', width: 2.4 })),
    ...streets.map((road) => ({
      lines: linesOf(road.geometry),
      stroke: classOf(road).walk,
      width: Number(road.values.width) + 1,
    })),
    ...streets.map((road) => ({
      lines: linesOf(road.geometry),
      stroke: classOf(road).road,
      width: Number(road.values.width) * 0.68,
    })),
    ...streets
      .filter(({ values }) => values.class === 'main')
      .map(({ geometry }) => ({ lines: linesOf(geometry), stroke: '#f2efe6cc', width: 0.35, dash: [4, 5] })),
    ...tracks.flatMap((lines) => [
      { lines, stroke: '#a79c8b', width: 11 },
      { lines, stroke: '#6d655b', width: 8, dash: [0.5, 1.3] },
      { lines, stroke: '#a79c8b', width: 2.2 },
    ]),
    ...read('buildings').map(({ geometry, values }) => ({
      lines: linesOf(geometry),
      shadow: Math.min(26, Number(values.height) * 0.75),
    })),
    ...read('trees').map(({ geometry, values }) => {
      // A short stroke with round ends makes the blot of shade, moved to the north-east like the
      // shadows of houses. A tree of 10 m has a radius of 3 m: the stroke is 6 m wide and runs
      // from 1.8 m east and 2.4 m north to 2.4 m and 3 m.
      const [x, y] = toMetres((geometry as { coordinates: Position }).coordinates)
      const radius = Number(values.height) * 0.3
      return {
        lines: line([
          [x! + radius * 0.6, y! + radius * 0.8],
          [x! + radius * 0.8, y! + radius],
        ]),
        stroke: '#26371e4d',
        width: radius * 2,
      }
    }),
  ]
}

/** Fields and woods as far as the eye reaches. */
function farLand(toDegrees: (place: Position) => Position): PaintOrder[] {
  const [wide, high] = [290, 220]
  // Moves a grid point by up to 0.55 of a cell. The four cells around a point ask for it
  // separately, so `chance` has to answer the same for the same numbers, or gaps would open
  // between them.
  const corner = (column: number, row: number): Position =>
    toDegrees([
      -6500 + (column + 0.55 * chance(column, row)) * wide,
      -6000 + (row + 0.55 * chance(column, row, 1)) * high,
    ])
  const orders: PaintOrder[] = []
  for (let column = 0; column < 55; column++)
    for (let row = 0; row < 66; row++) {
      const [x, y] = [-6500 + column * wide, -6000 + row * high]
      // The southern edge of a belt of woods 3300 m deep; two waves move it by up to 240 m.
      const edge = 1900 + 150 * Math.sin(x / 800) + 90 * Math.sin(x / 310)
      // Elsewhere woods come in blocks of two by two cells: halving makes columns 4 and 5 both 2.
      const isWood = (y > edge && y < edge + 3300) || chance(column >> 1, row >> 1, 2) > 0.86
      const kinds: Crop[] = ['wheat', 'pasture', 'maize', 'wheat', 'meadow', 'rape', 'beet', 'pasture']
      // Wheat and pasture stand twice in the list and so come up more often. A chance of 0.4 gives
      // 3.2, so index 3, wheat.
      const kind = isWood ? 'wood' : kinds[Math.floor(chance(column, row, 3) * kinds.length)]!
      const ring = [
        corner(column, row),
        corner(column + 1, row),
        corner(column + 1, row + 1),
        corner(column, row + 1),
      ]
      // The ring ends on its first corner. Woods have an outline of their own colour, so that
      // neighbouring ones run together.
      orders.push({
        lines: [[...ring, ring[0]!]],
        fill: crops[kind],
        stroke: isWood ? crops.wood : '#7f945a',
        width: 3,
      })
    }
  // Towards its ends, the picture takes on the colour of the world that comes along.
  for (let step = 0; step < 8; step++) {
    const frame = (left: number, right: number, bottom: number, top: number): Position[] =>
      [
        [left, bottom],
        [right, bottom],
        [right, top],
        [left, top],
        [left, bottom],
      ].map(toDegrees)
    // Eight frames, with holes that shrink from 2000 m to 250 m off the picture's edge. A place
    // 1900 m inside lies under one of them, a place 300 m inside under seven.
    const inset = 2000 - step * 250
    const inner = frame(-5500 + inset, 8500 - inset, -5000 + inset, 7500 - inset)
    // The inner ring is a hole by the even-odd rule. Each frame covers a third, so eight leave
    // about 4% of the colour below. Roads and rivers are painted later and do not fade.
    orders.push({ lines: [frame(-9000, 12_000, -9000, 11_000), inner], fill: '#7b985655' })
  }
  return orders
}

/** Every line or ring of a shape. */
export function linesOf(geometry: Shape['geometry']): Position[][] {
  // Points are refused, which is why trees are read by their coordinates. The rings of a
  // multipolygon go into one list, where even-odd filling still keeps the holes open.
  if (geometry?.type === 'LineString') return [geometry.coordinates]
  if (geometry?.type === 'Polygon') return geometry.coordinates
  if (geometry?.type === 'MultiPolygon') return geometry.coordinates.flat()
  throw new Error(`No ${geometry?.type} was expected`)
}

/** The direction of the longest side, as the plough goes. */
function directionOf(ring: Position[]): number {
  const sides = ring.slice(1).map((to, n) => {
    // At 50° north a degree of longitude is about 0.643 of a degree of latitude. Unscaled, sides
    // running east would count as too long and the angle would be wrong on the ground.
    const [x, y] = [(to[0]! - ring[n]![0]!) * 0.643, to[1]! - ring[n]![1]!]
    return { length: Math.hypot(x, y), angle: Math.atan2(y, x) }
  })
  return sides.sort((a, b) => b.length - a.length)[0]!.angle
}
