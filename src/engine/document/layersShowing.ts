/*
 * Finds the layers of a dataset through the aliases of its datasource, and removes them by their
 * paths.
 */
import type { DatasetRef } from '../data/types'
import { allLayers, type PlacedLayer, withoutLayers } from './layerTree'
import type { MapDocument } from './types'

/** The layers of a map that show a dataset. */
export function layersShowing({ layers, datasources }: MapDocument, ref: DatasetRef): PlacedLayer[] {
  // Layers know only an alias, and several datasources may name the same server, so all matching
  // aliases count.
  const aliases = datasources.filter(({ server }) => server === ref.path).map(({ alias }) => alias)
  return allLayers(layers).filter(
    ({ layer }) => layer.kind !== 'group' && aliases.includes(layer.alias) && layer.dataset === ref.dataset,
  )
}

export const withoutDataset = (document: MapDocument, ref: DatasetRef): MapDocument =>
  withoutLayers(
    document,
    layersShowing(document, ref).map(({ path }) => path),
  )
