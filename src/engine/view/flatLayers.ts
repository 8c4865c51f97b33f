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

export function seenAt({ limits }: Pick<FlatLayer, 'limits'>, scale: number): boolean {
  // Scales go through a division and back; a limit that was typed in still counts as reached.
  return limits.every(
    ([greatest, least]) =>
      (!greatest || scale <= greatest * 1.000001) && (!least || scale >= least * 0.999999),
  )
}
