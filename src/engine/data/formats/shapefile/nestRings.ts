import Flatbush from 'flatbush'

/** Up to so many rings it is quicker to look at all. Others are the islands or houses of a whole country. */
const few = 30

/**
 * Tells which rings are holes of which: a ring inside an odd number of others is a hole of the innermost one. Ring i
 * has the positions `starts[i]` to `starts[i + 1]` of `xy`. Answers the rings of each area, the outer one first.
 */
export function nestRings(xy: Float64Array, starts: ArrayLike<number>): number[][] {
  const rings = Array.from({ length: starts.length - 1 }, (_, ring) => boxOf(xy, ring, starts))
  // Whatever lies around a ring is larger and comes before it.
  rings.sort((a, b) => b.size - a.size)
  const index = rings.length > few ? indexOf(rings) : undefined
  const areas: number[][] = []
  /** For each ring the area whose outer ring it is; undefined for a hole. */
  const outer: (number[] | undefined)[] = []
  rings.forEach((ring, place) => {
    const { left, bottom } = ring
    const isAround = (other: number) => other < place && contains(rings[other]!, ring, xy, starts)
    const around = index?.search(left, bottom, left, bottom, isAround) ?? [...rings.keys()].filter(isAround)
    const innermost = around.reduce((last, other) => Math.max(last, other), -1)
    const owner = around.length % 2 === 1 ? outer[innermost] : undefined
    if (owner) owner.push(ring.number)
    else {
      outer[place] = [ring.number]
      areas.push(outer[place])
    }
  })
  return areas
}

function indexOf(rings: Ring[]): Flatbush {
  const index = new Flatbush(rings.length)
  for (const { left, bottom, right, top } of rings) index.add(left, bottom, right, top)
  index.finish()
  return index
}

interface Ring {
  number: number
  left: number
  bottom: number
  right: number
  top: number
  size: number
}

function boxOf(xy: Float64Array, number: number, starts: ArrayLike<number>): Ring {
  let [left, bottom, right, top] = [Infinity, Infinity, -Infinity, -Infinity]
  for (let i = starts[number]!; i < starts[number + 1]!; i++) {
    const [x, y] = [xy[2 * i]!, xy[2 * i + 1]!]
    if (x < left) left = x
    if (x > right) right = x
    if (y < bottom) bottom = y
    if (y > top) top = y
  }
  return { number, left, bottom, right, top, size: (right - left) * (top - bottom) }
}

function contains(a: Ring, b: Ring, xy: Float64Array, starts: ArrayLike<number>): boolean {
  if (b.left < a.left || b.right > a.right || b.bottom < a.bottom || b.top > a.top) return false
  // Rings may touch: the first position that doesn't lie on the other ring decides.
  for (let i = starts[b.number]!; i < starts[b.number + 1]!; i++) {
    const side = sideOf(xy[2 * i]!, xy[2 * i + 1]!, xy, starts[a.number]!, starts[a.number + 1]!)
    if (side !== 0) return side > 0
  }
  return true
}

/** 1 inside the ring, −1 outside, 0 on it. */
function sideOf(x: number, y: number, xy: Float64Array, start: number, end: number): number {
  let inside = false
  for (let i = start + 1; i < end; i++) {
    const [ax, ay, bx, by] = [xy[2 * i - 2]!, xy[2 * i - 1]!, xy[2 * i]!, xy[2 * i + 1]!]
    if (ay > y && by > y) continue
    const turn = (bx - ax) * (y - ay) - (x - ax) * (by - ay)
    const isBeside = x < Math.min(ax, bx) || x > Math.max(ax, bx) || y < Math.min(ay, by)
    if (turn === 0 && !isBeside) return 0
    if (ay > y !== by > y && turn > 0 === by > ay) inside = !inside
  }
  return inside ? 1 : -1
}
