/** The order that every map keeps, from the top: the user's marks, data, and the online maps that lie under all data. */
import { DatasetType } from '../codes/DatasetType'
import { isPlotDataset } from '../plot/plotNames'
import type { MapLayer } from './types'

export function isMarks(layer: MapLayer): boolean {
  return layer.name.includes('@Label_')
}

/** Place of the uppermost of the online maps that lie under all data; the length of the list without any. */
export function firstBaseMap(layers: readonly MapLayer[]): number {
  return layers.findLastIndex((layer) => layer.kind !== 'tiles') + 1
}

export const lowestPlace = (others: readonly MapLayer[], layer: MapLayer): number =>
  layer.kind === 'tiles' ? others.length : firstBaseMap(others)

/** The place nearest to `wanted` that a layer may have among the others of its map. */
export function placeAmong(
  others: readonly MapLayer[],
  layer: MapLayer,
  wanted: number,
  lowest = lowestPlace(others, layer),
): number {
  const marks = others.filter(isMarks).length
  const [first, last] = isMarks(layer) ? [0, marks] : [marks, Math.max(marks, lowest)]
  return Math.min(Math.max(wanted, first), last)
}

const isDrawn = (layer: MapLayer) => isMarks(layer) || isPlotDataset(layer.name)

/**
 * The list with a layer that comes in, at `wanted` or as near to it as may be. Plot symbols that lie on top stay there until
 * the user moves them.
 */
export function withLayerAt(layers: readonly MapLayer[], layer: MapLayer, wanted = 0): readonly MapLayer[] {
  const below = layers.findIndex((each) => !isDrawn(each))
  const top = isDrawn(layer) ? 0 : below < 0 ? layers.length : below
  return layers.toSpliced(placeAmong(layers, layer, Math.max(wanted, top)), 0, layer)
}

const isPicture = (layer: MapLayer) => layer.kind === 'raster' && layer.type === DatasetType.IMAGE

/**
 * Place below what came in with a layer and would be hidden by it: pictures and grids cover all that they lie on, and a
 * photo tells more to the eye than the heights of the same place.
 */
export function belowCompanions(
  layers: readonly MapLayer[],
  layer: MapLayer,
  companions: readonly string[],
): number {
  if (layer.kind !== 'raster') return 0
  const isAbove = (each: MapLayer) => each.kind !== 'raster' || (isPicture(each) && !isPicture(layer))
  return layers.findLastIndex((each) => isAbove(each) && companions.includes(each.name)) + 1
}

/** Other layers may lie above the marks of a map that was saved long ago. */
export function marksFirst(layers: readonly MapLayer[]): readonly MapLayer[] {
  const isMixed = layers.some((layer, place) => place > 0 && isMarks(layer) && !isMarks(layers[place - 1]))
  return isMixed ? [...layers.filter(isMarks), ...layers.filter((layer) => !isMarks(layer))] : layers
}
