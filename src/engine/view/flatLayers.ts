import type { DataLayer, MapLayer } from '../document/types'

/** A layer of data with what its groups say worked in. */
export interface FlatLayer {
  layer: DataLayer
  opacity: number
  /** Greatest and least N of "1:N", its own and those of its groups; 0: no limit. */
  limits: readonly (readonly [minScale: number, maxScale: number])[]
}

/** The layers that are switched on, from the bottom to the top. */
export function flatLayers(
  layers: readonly MapLayer[],
  opacity = 1,
  limits: FlatLayer['limits'] = [],
): FlatLayer[] {
  return layers.toReversed().flatMap((layer) => {
    if (!layer.visible) return []
    const own = {
      opacity: opacity * layer.opacity,
      limits:
        layer.minScale || layer.maxScale ? [...limits, [layer.minScale, layer.maxScale] as const] : limits,
    }
    return layer.kind === 'group' ? flatLayers(layer.layers, own.opacity, own.limits) : [{ layer, ...own }]
  })
}

export const seenAt = (layer: Pick<FlatLayer, 'limits'>, scale: number): boolean => !zoomFor(layer, scale)

/** Which way to zoom until a layer is seen; nothing where it is. */
export function zoomFor({ limits }: Pick<FlatLayer, 'limits'>, scale: number): 'in' | 'out' | undefined {
  // Scales go through a division and back; a limit that was typed in still counts as reached.
  if (limits.some(([greatest]) => greatest && !(scale <= greatest * 1.000001))) return 'in'
  return limits.some(([, least]) => least && !(scale >= least * 0.999999)) ? 'out' : undefined
}
