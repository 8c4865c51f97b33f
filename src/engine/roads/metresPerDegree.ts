import type { Line } from '../geometry/types'

/** Half the equator's width, and how flat the ellipsoid is. */
const [radius, flatness] = [6378137, 0.00669437999014]
const radian = Math.PI / 180

/** How long a degree of longitude and one of latitude are there, in metres. */
export function metresPerDegree(latitude: number): [across: number, up: number] {
  const bulge = 1 - flatness * Math.sin(latitude * radian) ** 2
  const across = (radius / Math.sqrt(bulge)) * Math.cos(latitude * radian)
  return [across * radian, ((radius * (1 - flatness)) / bulge ** 1.5) * radian]
}

/** Metres from the start of a line to each of its positions. */
export function wayAlong(line: Line, isOnEarth: boolean): number[] {
  let far = 0
  return line.map(([x, y], n) => {
    if (!n) return 0
    const [beforeX, beforeY] = line[n - 1]
    const [across, up] = isOnEarth ? metresPerDegree((beforeY + y) / 2) : [1, 1]
    far += Math.hypot((x - beforeX) * across, (y - beforeY) * up)
    return far
  })
}
