import { meets } from '../geometry/meets'
import type { Region } from '../geometry/region'
import type { Bounds } from '../geometry/types'
import { plotFaces } from '../plot/plotGeometry'
import type { SpatialIndex } from './index/SpatialIndex'
import { readFeatures } from './readFeatures'
import type { Database } from './storage/Database'
import type { Table } from './Table'
import type { Feature } from './types'

/** Objects read before it is looked which of them really meet the area. */
const atOnce = 100

/** Objects whose shape meets the area, the last stored first. */
export function readFeaturesIn(
  db: Database,
  table: Table,
  index: SpatialIndex,
  area: Bounds,
  limit: number,
): Feature[] {
  const region = rectangle(area)
  const ids = index.all(area).map(({ id }) => id)
  ids.sort((a, b) => b - a)
  const found: Feature[] = []
  for (let start = 0; start < ids.length && found.length < limit; start += atOnce)
    for (const feature of readFeatures(db, table, ids.slice(start, start + atOnce)))
      if (isTouched(feature, region)) found.push(feature)
  return found.slice(0, limit)
}

/** The faces of a plot symbol are kept as their outline. */
function isTouched({ geometry, style }: Feature, region: Region): boolean {
  if (!geometry) return false
  const faces = style?.plot && plotFaces(geometry)
  return meets(geometry, region) || Boolean(faces && meets(faces, region))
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
