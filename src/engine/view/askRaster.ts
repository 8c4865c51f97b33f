/*
 * Fetches the cells of a raster for a view that may reach around the earth more than once. The
 * raster's extent is moved into the map's coordinates, each visible turn of it is asked for
 * separately, and the blocks are put back where they are seen. Without an extent there are no
 * pieces.
 */
import type { Remote } from '@/platform/worker/channel'
import type { DataService, DatasetRef } from '../data/types'
import { movedBounds } from '../data/viewBlock'
import { partsAround, worldWidth } from '../geometry/aroundEarth'
import { transformer } from '../geometry/crs'
import type { Bounds, CoordinateSystem } from '../geometry/types'
import type { PaintedBlock } from './paint/picture'

/** The part of a picture or grid within the bounds, as finely as the screen shows it. */
export async function askRaster(
  data: Remote<DataService>,
  ref: DatasetRef,
  { bounds, pixel }: { bounds: Bounds; pixel: number },
  crs: CoordinateSystem,
): Promise<PaintedBlock> {
  const own = await data.dataset(ref)
  const extent = own.bounds && movedBounds(own.bounds, transformer(own.crs, crs))
  // With a pixel of 3 and a screen ratio of 2, the ratio counts as 1.5 and a cell is 2 wide.
  const world = worldWidth(crs)
  // Four times the cells would take four times as long and hardly be seen.
  const cell = pixel / Math.min(window.devicePixelRatio || 1, 1.5)
  const pieces = (extent ? partsAround(bounds, extent, world) : []).map(async ({ bounds: seen, turn }) => {
    const part = shared(seen, extent!)
    if (!part) return []
    const block = await data.raster(ref, {
      bounds: part,
      crs,
      width: Math.max(1, Math.round((part.right - part.left) / cell)),
      height: Math.max(1, Math.round((part.top - part.bottom) / cell)),
    })
    // Data is asked for at its own place and then moved by whole world widths. Turn 0 needs no
    // width.
    const shift = turn && turn * world
    return [{ block, bounds: { ...part, left: part.left + shift, right: part.right + shift } }]
  })
  return { kind: 'raster', pieces: (await Promise.all(pieces)).flat() }
}

function shared(one: Bounds, other: Bounds): Bounds | null {
  const part = {
    left: Math.max(one.left, other.left),
    bottom: Math.max(one.bottom, other.bottom),
    right: Math.min(one.right, other.right),
    top: Math.min(one.top, other.top),
  }
  // Areas that merely touch share nothing.
  return part.left < part.right && part.bottom < part.top ? part : null
}
