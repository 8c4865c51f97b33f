import { Vector3 } from 'three'

/** Metres along a line. */
export function lengthOf(spots: readonly Vector3[]): number {
  return spots.slice(1).reduce((length, spot, place) => length + spot.distanceTo(spots[place]!), 0)
}

/** Square metres between spots, on the ground as on a wall. */
export function areaOf(spots: readonly Vector3[]): number {
  const turned = new Vector3()
  for (const [place, spot] of spots.entries())
    turned.add(new Vector3().crossVectors(spot, spots[(place + 1) % spots.length]!))
  return turned.length() / 2
}

export function middleOf(spots: readonly Vector3[]): Vector3 {
  return spots.reduce((sum, spot) => sum.add(spot), new Vector3()).divideScalar(spots.length)
}
