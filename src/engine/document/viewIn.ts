import { isGeographic, transformer } from '../geometry/crs'
import { isLocalPlane } from '../geometry/localPlane'
import type { CoordinateSystem, Position } from '../geometry/types'
import { resolutionAt, scaleAt } from '../view/projection'
import type { MapViewState } from './types'

type Look = Pick<MapViewState, 'center' | 'scale'>

/** The way between the systems of two maps. What lies on a plane of its own has the same numbers on any other plane. */
export function wayBetweenMaps(
  from: CoordinateSystem,
  to: CoordinateSystem,
): ((position: Position) => Position) | null {
  const isPlan = isLocalPlane(from) || isLocalPlane(to)
  const way = isPlan && !isGeographic(from) && !isGeographic(to) ? null : transformer(from, to)
  // What lies nowhere in one system lies nowhere in the other.
  return way && ((position) => (position.every(Number.isFinite) ? way(position) : position))
}

/** The same place as near as before, on a map of another system; null where that can't show it. */
export function viewIn({ center, scale }: Look, from: CoordinateSystem, to: CoordinateSystem): Look | null {
  const way = wayBetweenMaps(from, to)
  if (!way) return { center, scale }
  const [x, y] = center
  const there = way([x, y])
  const aside = way([x + resolutionAt(scale, from), y])
  if (![...there, ...aside].every(Number.isFinite)) return null
  return { center: there, scale: scaleAt(Math.hypot(aside[0] - there[0], aside[1] - there[1]), to) }
}
