/*
 * Lays a shape on a plane found for its bounds, if there is one, builds the zone there and turns
 * the result back into a geometry. Both native shapes belong to this call until it frees them.
 */
import { Shapes } from '@/engine/analysis/Shapes'
import { storedShape } from '@/engine/analysis/storedShape'
import { truePlanes } from '@/engine/analysis/truePlane'
import { type Ends, type Zone, zonesAround } from '@/engine/analysis/zonesAround'
import { decodeGeometry, encodeGeometry } from '@/engine/data/geopackage/geometryBlob'
import { boundsOf } from '@/engine/geometry/bounds'
import type { CoordinateSystem, Geometry } from '@/engine/geometry/types'

/** The zone around a single shape, whose sides are metres; null when nothing is left of it. */
export async function zoneAround(
  geometry: Geometry,
  crs: CoordinateSystem,
  zone: Zone,
  ends: Ends,
): Promise<Geometry | null> {
  const shapes = await Shapes.open()
  const bounds = boundsOf(geometry)
  const plane = truePlanes(crs, bounds)?.under(bounds, () => geometry)
  // The larger side by size, whatever its sign: -5 and 3 give 5.
  const widest = Math.max(Math.abs(zone.left), Math.abs(zone.right))
  const shape = shapes.readStored(encodeGeometry(geometry, 0), plane && ((each) => plane.lay(each, widest)))
  const around = shape && zonesAround(shapes, ends)(shape, zone)
  try {
    // Leaving here with null still passes through the release below.
    if (!around || shapes.native.GEOSisEmpty(around)) return null
    const wkb = plane?.landed(shapes, around) ?? shapes.write(around)
    const stored = storedShape(wkb, 0, false)
    return stored && decodeGeometry(stored.bytes)
  } finally {
    // Either may be missing, so only shapes that exist are released.
    shapes.free(...[shape, around].filter(Boolean))
  }
}
