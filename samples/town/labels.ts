/*
 * Turns features of the town into text features, grouped by the dataset that each group becomes.
 * Buildings and rooms are named at the mean of their corners, the river between its banks, and a
 * street along its longest piece. Positions go in and come out in degrees; only street names are
 * worked out in metres, since their length and angle would be distorted in degrees.
 */
import type { Feature } from '@/engine/data/types'
import type { Geometry, Position } from '@/engine/geometry/types'
import { metres, positionsOf } from './plane'

type Label = Omit<Feature, 'id'>
type Read = (file: string) => { features: Label[] }

/**
 * A named building gets its name on the map only if its use is one of these.
 */
const landmarks = ['church', 'town hall', 'mall', 'school', 'hospital', 'station', 'museum', 'theatre']

/** Words begin at their position. */
const label = (text: unknown, at: Position, angle = 0): Label => ({
  geometry: { type: 'Point', coordinates: at },
  text: String(text),
  ...(angle && { style: { text: { angle } } }),
  values: {},
})

/** The words on the map, by dataset. */
export function labels(read: Read): Record<string, Label[]> {
  const buildings = read('buildings').features
  const river = positionsOf(read('river').features[0]!.geometry)
  return {
    'Town names': [label('Tovela', [10.0, 50.0])],
    'Place names': buildings
      .filter(({ values }) => values.name && landmarks.includes(String(values.use)))
      .map(({ values, geometry }) => label(values.name, middleOf(geometry))),
    'Water names': [9.9925, 10.0185].map((longitude) =>
      // Words hang a little below their position.
      label('Soluma', [longitude, middleAt(river, longitude) + 0.00022]),
    ),
    'Street names': streetNames(read('roads').features),
    'House numbers': buildings
      .filter(({ values }) => values.number)
      .map(({ values, geometry }) => label(values.number, middleOf(geometry))),
  }
}

/** What each room of the mall is called, on its floor. */
export const roomNames = (rooms: Label[]): Label[] =>
  rooms
    .filter(({ values }) => Number(values.area) > 100)
    .map(({ values, geometry }) => ({
      ...label(values.name, middleOf(geometry)),
      values: { floor: values.floor! },
    }))

/** Metres that a letter of a street name takes where these names begin to show. */
const letter = 7

/** Each street bears its name once, in the middle of its longest piece. */
function streetNames(roads: Label[]): Label[] {
  const longest = new Map<unknown, Label>()
  for (const road of roads) {
    // Of two pieces of equal length the first one read stays.
    const before = longest.get(road.values.RoadName)
    if (!before || Number(road.values.length) > Number(before.values.length))
      longest.set(road.values.RoadName, road)
  }
  return [...longest.values()].map(({ geometry, values }) => {
    const name = String(values.RoadName)
    const drawn = positionsOf(geometry).map(metres.from)
    // Words never stand on their head.
    const line = drawn[0]![0] <= drawn.at(-1)![0] ? drawn : drawn.toReversed()
    const length = line.slice(1).reduce((sum, to, place) => sum + distance(line[place]!, to), 0)
    // Centres the name: 10 letters take 70 metres, so on a street of 200 metres they run from 65
    // to 135. If the name is longer than the street, the start falls below 0 and is held at the
    // street's beginning.
    const start = along(line, (length - name.length * letter) / 2)
    const end = along(line, (length + name.length * letter) / 2)
    // Measured from the first letter's place to the last one's, so across a bend the name follows
    // the straight line between them. Degrees count anticlockwise from east.
    const angle = (Math.atan2(end[1] - start[1], end[0] - start[0]) * 180) / Math.PI
    return label(name, metres.to(start), Math.round(angle))
  })
}

const distance = (a: Position, b: Position) => Math.hypot(b[0] - a[0], b[1] - a[1])

/**
 * Walks the line piece by piece and takes off what is behind. With pieces of 40 and 50 metres, 65
 * leaves 25 for the second, which is its middle. Past the end the last point is given.
 */
function along(line: Position[], way: number): Position {
  let left = Math.max(0, way)
  for (const [place, to] of line.slice(1).entries()) {
    const from = line[place]!
    const length = distance(from, to)
    if (left <= length)
      return [from[0] + ((to[0] - from[0]) * left) / length, from[1] + ((to[1] - from[1]) * left) / length]
    left -= length
  }
  return line.at(-1)!
}

function middleOf(geometry: Geometry | null): Position {
  // The first point of a ring is also its last and would weigh double.
  const ring = positionsOf(geometry).slice(1)
  // The mean of the corners, not of the area: many corners on one side pull the name there.
  return [0, 1].map((axis) => ring.reduce((sum, each) => sum + each[axis]!, 0) / ring.length) as Position
}

/** The middle between the banks on a meridian. */
function middleAt(ring: Position[], longitude: number): number {
  const banks = ring.slice(1).flatMap((to, place) => {
    const from = ring[place]!
    // Both ends on the same side means no crossing. A point exactly on the meridian counts as west
    // of it, so it is not met twice, and an edge along the meridian never reaches the division
    // below.
    if (from[0] <= longitude === to[0] <= longitude) return []
    return from[1] + ((to[1] - from[1]) * (longitude - from[0])) / (to[0] - from[0])
  })
  // Takes the outermost crossings if there are more than two. The meridian has to cross the ring,
  // for without a crossing the result is NaN.
  return (Math.min(...banks) + Math.max(...banks)) / 2
}
