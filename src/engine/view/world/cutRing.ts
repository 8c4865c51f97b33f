type Window = [left: number, bottom: number, right: number, top: number]

/** The part of a ring within a window, as one ring that may run along the window's edges. */
export function cutRing(points: ArrayLike<number>, window: Window): number[] {
  let ring = Array.from(points)
  for (let edge = 0; edge < 4 && ring.length; edge++) {
    const axis = edge % 2
    const limit = window[edge]
    const side = edge < 2 ? 1 : -1
    const cut: number[] = []
    let [x, y] = ring.slice(-2)
    for (let n = 0; n < ring.length; n += 2) {
      const [a, b] = [ring[n], ring[n + 1]]
      const before = ((axis ? y : x) - limit) * side
      const now = ((axis ? b : a) - limit) * side
      if (before < 0 !== now < 0) {
        const share = before / (before - now)
        cut.push(x + (a - x) * share, y + (b - y) * share)
      }
      if (now >= 0) cut.push(a, b)
      x = a
      y = b
    }
    ring = cut
  }
  return ring
}
