import type { Line, Rings } from './types'

/** Area of a ring in the plane of its coordinates; negative when it runs clockwise. */
export function ringArea(ring: Line): number {
  const [x0, y0] = ring[0]
  let sum = 0
  for (let i = 1; i < ring.length; i++) {
    const [[ax, ay], [bx, by]] = [ring[i - 1], ring[i]]
    sum += (ax - x0) * (by - y0) - (bx - x0) * (ay - y0)
  }
  return sum / 2
}

/** Area inside the outer ring without its holes, in the plane of the coordinates. */
export function planeArea([outer, ...holes]: Rings): number {
  return holes.reduce((area, hole) => area - Math.abs(ringArea(hole)), Math.abs(ringArea(outer)))
}
