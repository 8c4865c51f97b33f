/*
 * Asks for the areas of all layers at once, brings them into the system of the map's layers and
 * joins them into one box. A layer without a known file, or whose area can't be read, counts as
 * empty, so it doesn't spoil the rest.
 */
import type { Remote } from '@/platform/worker/channel'
import { boundsIn } from '../data/boundsIn'
import type { DataService } from '../data/types'
import { movedBounds } from '../data/viewBlock'
import { layerSystem } from '../document/layerSystem'
import type { MapDocument } from '../document/types'
import { transformer, webMercator } from '../geometry/crs'
import type { Bounds } from '../geometry/types'
import { flatLayers } from '../view/flatLayers'
import { dataArea } from './dataArea'

/** All that a map's layers hold, in map units; null while they hold nothing. `pathOf` gives a file by its alias. */
export async function extentOf(
  document: MapDocument,
  data: Remote<DataService>,
  pathOf: (alias: string) => string | undefined,
): Promise<Bounds | null> {
  const { layers, crs } = document
  const boxes = await Promise.all(
    flatLayers(layers).map(async ({ layer }): Promise<Bounds | null> => {
      // Tiles are asked for no file: one such layer stretches the extent over the whole world.
      if (layer.kind === 'tiles') return movedBounds(wholeWorld, transformer(webMercator, crs))
      const path = pathOf(layer.alias)
      if (!path) return null
      const area = await dataArea(data, { path, dataset: layer.dataset }).catch(() => null)
      return area && boundsIn(area.bounds, area.crs, layerSystem(document))
    }),
  )
  // One sum tests both sides: an infinite or NaN side makes it not finite, and Infinity +
  // -Infinity is NaN.
  const found = boxes.filter((box) => box !== null && Number.isFinite(box.left + box.right)) as Bounds[]
  if (!found.length) return null
  return {
    left: Math.min(...found.map(({ left }) => left)),
    bottom: Math.min(...found.map(({ bottom }) => bottom)),
    right: Math.max(...found.map(({ right }) => right)),
    top: Math.max(...found.map(({ top }) => top)),
  }
}

const edge = 20037508
const wholeWorld: Bounds = { left: -edge, bottom: -edge, right: edge, top: edge }
