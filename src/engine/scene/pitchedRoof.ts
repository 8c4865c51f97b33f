import type { Position } from '../geometry/types'

/** Two slopes that meet over the middle of a house, along its longer side. */
export interface PitchedRoof {
  /** Each slope as a polygon, with its heights. */
  planes: Position[][][]
  /** The upper edge of the walls, gables and all. */
  edge: Position[]
}

/** `ring` lies at the height of the ridge; at its farthest from there the roof is `rise` lower. */
export function pitchedRoof(ring: Position[], rise: number): PitchedRoof {
  const { across, middle, half } = lyingAlong(ring)
  const fromRidge = ([x, y]: Position) => x * across[0] + y * across[1] - middle
  const edge = ring.flatMap((from, n) => {
    const to = ring[(n + 1) % ring.length]
    const [before, after] = [fromRidge(from), fromRidge(to)]
    const corner: Position = [from[0], from[1], from[2] - (rise * Math.abs(before)) / half]
    if (before * after >= 0) return [corner]
    const share = before / (before - after)
    return [corner, from.map((part, axis) => part + (to[axis] - part) * share)]
  })
  const slope = (side: number) => edge.filter((corner) => fromRidge(corner) * side > -1e-6)
  const planes = [1, -1].map((side) => [slope(side)]).filter(([plane]) => plane.length > 2)
  return { planes, edge }
}

/** The narrowest strip that holds a ring: the direction across it, where its middle lies, and half its width. */
function lyingAlong(ring: Position[]): { across: Position; middle: number; half: number } {
  const strips = ring.flatMap(([x, y], n) => {
    const [nextX, nextY] = ring[(n + 1) % ring.length]
    const length = Math.hypot(nextX - x, nextY - y)
    // Corners can lie on each other.
    if (length < 1e-3) return []
    const across = [(y - nextY) / length, (nextX - x) / length]
    const places = ring.map((corner) => corner[0] * across[0] + corner[1] * across[1])
    const [least, most] = [Math.min(...places), Math.max(...places)]
    return { across, middle: (least + most) / 2, half: Math.max(1e-3, (most - least) / 2) }
  })
  return strips.reduce((narrowest, strip) => (strip.half < narrowest.half ? strip : narrowest))
}
