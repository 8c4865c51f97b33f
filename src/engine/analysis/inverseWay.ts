import type { Position } from '../geometry/types'

type Way = (position: Position) => Position

/** Steps towards a place before it counts as one that the way never reaches. */
const mostSteps = 40

/**
 * The way back: where a way that bends little comes from. `near` is a place that it starts from, `step` a small part of the
 * area, and what is `fine` is near enough, all before the way.
 */
export function inverseWay(way: Way, near: Position, step: number, fine: number): Way {
  const [x0, y0] = way(near)
  const [ax, ay] = way([near[0] + step, near[1]])
  const [bx, by] = way([near[0], near[1] + step])
  const [a, b, c, d] = [ax - x0, bx - x0, ay - y0, by - y0].map((each) => each / step)
  const area = a * d - b * c
  return ([x, y]) => {
    let [u, v] = near
    for (let round = 0; round < mostSteps; round++) {
      const [reachedX, reachedY] = way([u, v])
      const [dx, dy] = [x - reachedX, y - reachedY]
      const [du, dv] = [(d * dx - b * dy) / area, (a * dy - c * dx) / area]
      u += du
      v += dv
      if (Math.abs(du) + Math.abs(dv) < fine) return [u, v]
    }
    return [Number.NaN, Number.NaN]
  }
}
