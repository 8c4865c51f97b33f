import { seenFrom, worldWidth } from '../geometry/aroundEarth'
import { meets } from '../geometry/meets'
import type { Region } from '../geometry/region'
import type { Bounds } from '../geometry/types'
import { plotFaces } from '../plot/plotGeometry'
import type { SpatialIndex } from './index/SpatialIndex'
import { type Keys, placeOfKey } from './Keys'
import { readFeatures } from './readFeatures'
import type { Database } from './storage/Database'
import type { Table } from './Table'
import type { Feature } from './types'

/** Objects read before it is looked which of them really meet the area. */
const atOnce = 100

/** Objects whose shape meets one of the areas, the last stored first; only the `wanted` ones, when these are given. */
export function readFeaturesIn(
  db: Database,
  table: Table,
  index: SpatialIndex,
  areas: Bounds[],
  limit: number,
  wanted?: Keys,
): Feature[] {
  const world = worldWidth(table.crs)
  // Lines across the edge of the world are kept as if they reached around the rest of it: there all of them are found.
  const isWide = table.bounds && table.bounds.right - table.bounds.left > world / 2
  const behind =
    isWide && !/POINT/.test(table.shape) ? areas.map((area) => ({ ...area, left: 0, right: 0 })) : []
  const near = [...areas, ...behind].flatMap((area) => [...index.all(area)])
  const ids = [...new Set(near)].filter((id) => !wanted || placeOfKey(wanted, id) >= 0).sort((a, b) => b - a)
  const found: Feature[] = []
  for (let start = 0; start < ids.length && found.length < limit; start += atOnce)
    for (const feature of readFeatures(db, table, ids.slice(start, start + atOnce)))
      if (areas.some((area) => isTouched(feature, area, world))) found.push(feature)
  return found.slice(0, limit)
}

/** The faces of a plot symbol are kept as their outline. */
function isTouched({ geometry, style }: Feature, area: Bounds, world: number): boolean {
  if (!geometry) return false
  const region = rectangle(area)
  const shape = seenFrom(geometry, (area.left + area.right) / 2, world)
  const faces = style?.plot && plotFaces(shape)
  return meets(shape, region) || Boolean(faces && meets(faces, region))
}

function rectangle({ left, bottom, right, top }: Bounds): Region {
  const ring = [
    [left, bottom],
    [right, bottom],
    [right, top],
    [left, top],
    [left, bottom],
  ]
  return { type: 'Polygon', coordinates: [ring] }
}
