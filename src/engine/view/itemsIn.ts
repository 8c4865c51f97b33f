import { wayBetweenMaps } from '../document/viewIn'
import { mapPositions } from '../geometry/mapPositions'
import type { CoordinateSystem } from '../geometry/types'
import type { OverlayItem } from './types'

export interface GivenItems {
  items: readonly OverlayItem[]
  /** The map's system when they came. */
  crs: CoordinateSystem | undefined
}

/** The same items where they lie on a map that has got another system since. */
export function itemsIn(system: CoordinateSystem | undefined, { items, crs }: GivenItems) {
  const way = system && crs && wayBetweenMaps(crs, system)
  return way ? items.map((item) => ({ ...item, geometry: mapPositions(item.geometry, way) })) : items
}
