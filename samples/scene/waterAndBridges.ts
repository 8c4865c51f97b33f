/*
 * Makes two model files, the water and the bridges, from shapes worked out in metres of the plan
 * and turned into model positions point by point. The river is the surveyed surface with a strip
 * along its edge, continued beyond the town by bands along two given courses. A bridge is a row of
 * short blocks between the first and last point of its road, so bends between these two are not
 * followed.
 */
import type { Position } from '@/engine/geometry/types'
import { downstream, type Ground, levelOf, upstream, waterAt } from './ground'
import { Mesh } from './Mesh'
import { modelFile } from './modelFile'
import { linesOf } from './orders'
import type { Plan } from './plan'

type Local = (place: Position) => Position

const color = '#5c8796'

/** The river's surface, which the ground below it has no idea of. */
export function riverFile({ read, toDegrees, toMetres }: Plan, local: Local): Uint8Array {
  const mesh = new Mesh()
  // Takes metres of the plan. The water's height is looked up by the first coordinate alone and
  // then handed on with the whole place.
  const put = (place: Position) => local([...toDegrees(place), levelOf(place, waterAt(place[0]!))])
  for (const { geometry } of read('river')) {
    const ring = linesOf(geometry)[0]!.map(toMetres)
    // The first point of a ring comes again as its last, so one of the two is dropped.
    mesh.cover(ring.slice(1).map(put), color)
    // It goes on into the banks, so that these and not its own edge draw the shore.
    for (const [n, to] of ring.slice(1).entries()) {
      const [x, y] = ring[n]!
      // Where a point is repeated the length is 0; dividing by 1 instead gives a strip without
      // area rather than NaN.
      const length = Math.hypot(to[0]! - x!, to[1]! - y!) || 1
      // Six metres along the edge. Turned by a right angle this becomes (-north, east), so the
      // strip reaches six metres to both sides.
      const [east, north] = [((to[0]! - x!) / length) * 6, ((to[1]! - y!) / length) * 6]
      const strip = [
        [x! - north, y! + east],
        [to[0]! - north, to[1]! + east],
        [to[0]! + north, to[1]! - east],
        [x! + north, y! - east],
      ]
      mesh.cover(strip.map(put), color)
    }
  }
  for (const course of [upstream, downstream]) {
    const line = course.slice(1).flatMap((to, n) => {
      // Each leg gives 20 points from its start on and leaves out its end, which the next leg
      // begins with. Otherwise that point would come twice and the division by length below would
      // fail.
      const from = course[n]!
      return Array.from({ length: 20 }, (_, step) =>
        from.map((part, axis) => part + ((to[axis]! - part) * step) / 20),
      )
    })
    const banks = line.slice(1).map((to, n) => {
      const [x, y] = line[n]!
      const length = Math.hypot(to[0]! - x!, to[1]! - y!)
      const [east, north] = [((to[0]! - x!) / length) * 22, ((to[1]! - y!) / length) * 22]
      return [
        [x! - north, y! + east],
        [x! + north, y! - east],
      ] as const
    })
    banks.slice(1).forEach((next, n) => {
      const [left, right] = banks[n]!
      // Leaves out the pieces of the courses that lie too far to the west or east.
      if (left[0]! > -1600 && next[0][0]! < 4600)
        mesh.cover(
          [right, next[1], next[0], left].map((at) => put([...at])),
          color,
        )
    })
  }
  return modelFile([{ mesh }])
}

/** Bridges from bank to bank, with their piers, kerbs and rails. */
export function bridgesFile({ read, toDegrees, toMetres }: Plan, ground: Ground, local: Local): Uint8Array {
  const mesh = new Mesh()
  for (const { geometry, values } of read('roads').filter(({ values }) => values.bridge === 1)) {
    const line = linesOf(geometry)[0]!.map(toMetres)
    const [from, to] = [line[0]!, line.at(-1)!]
    const length = Math.hypot(to[0]! - from[0]!, to[1]! - from[1]!)
    const along = [(to[0]! - from[0]!) / length, (to[1]! - from[1]!) / length] as const
    const ends = [ground.at(from), ground.at(to)] as const
    /** So many metres along, to the left and above the road. */
    const at = (way: number, left: number, up: number): Position => {
      const share = way / length
      // A parabola: 1.1 metres in the middle, 0.825 at a quarter of the way, 0 at the ends. The
      // deck overshoots the ends, and there the maximum keeps the arch from dipping below 0.
      const arch = 1.1 * Math.max(0, 1 - (2 * share - 1) ** 2)
      const place = [from[0]! + along[0] * way - along[1] * left, from[1]! + along[1] * way + along[0] * left]
      return local([...toDegrees(place), ends[0] * (1 - share) + ends[1] * share + arch + up + 0.15])
    }
    const half = Number(values.width) / 2
    // Lengths run from a to b; right and left are both measured to the left of the middle line, so
    // the right side is negative.
    const block = (
      a: number,
      b: number,
      right: number,
      left: number,
      low: number,
      high: number,
      color: string,
      top = color,
    ) => {
      const ring = (up: number) => [at(a, right, up), at(b, right, up), at(b, left, up), at(a, left, up)]
      mesh.body(ring(low), ring(high), color, top)
    }
    const steps = 12
    for (let n = 0; n < steps; n++) {
      // The deck runs from 3% before the bank to 3% behind it: a bridge of 100 metres goes from -3
      // to 103. Twelve straight pieces follow the arch, each beginning where the last one ended.
      const [a, b] = [((n / steps) * 1.06 - 0.03) * length, (((n + 1) / steps) * 1.06 - 0.03) * length]
      block(a, b, -half - 1, half + 1, -1.3, 0, '#b9ad98', '#c6c1b5')
      block(a, b, -half * 0.68, half * 0.68, -0.1, 0.06, '#8b8c8d')
      for (const side of [-half - 1, half + 0.6]) block(a, b, side, side + 0.4, -0.2, 1, '#cfc4ae')
      if (n % 2) block(a, a + 3, -0.18, 0.18, 0, 0.1, '#f2efe6')
    }
    // The piers end at -1.2, a little inside the deck, whose underside is at -1.3, so no gap shows
    // between them.
    for (const share of [0.27, 0.5, 0.73])
      block(share * length - 1.3, share * length + 1.3, -half, half, -9, -1.2, '#a89c87')
  }
  return modelFile([{ mesh }])
}
