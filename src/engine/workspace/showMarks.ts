import { DatasetType } from '../codes/DatasetType'
import { withLayerAt } from '../document/layerOrder'
import { allLayers } from '../document/layerTree'
import { newLayer } from '../document/newLayer'
import type { DataLayer } from '../document/types'
import type { MapSession } from '../session'
import { linkOf } from './datasourceConnection'

/** Marks are there to be found again, at arm's length and in the rain. */
function legible(layer: DataLayer): DataLayer {
  if (layer.kind !== 'vector') return layer
  const { marker, line, fill, text } = layer.style
  const style = {
    marker: { ...marker, size: 4 },
    line: { ...line, width: 0.8 },
    fill,
    text: { ...text, size: 4.5 },
  }
  return { ...layer, style }
}

/**
 * Shows a dataset of the user's marks and answers the name of its layer. Marks belong to the account, not to the map: that
 * they are shown is no change of it.
 */
export function showMarks(session: MapSession, alias: string, path: string, dataset: string): string {
  const shown = allLayers(session.document?.layers ?? []).find(
    ({ layer }) => layer.kind === 'vector' && layer.alias === alias && layer.dataset === dataset,
  )
  if (shown) return shown.layer.name
  const layer = legible(newLayer(session.document!, alias, { name: dataset, type: DatasetType.CAD }))
  const link = linkOf({ alias, server: path })
  session.change(
    (document) => ({
      ...document,
      datasources: [...document.datasources.filter((each) => each.alias !== alias), link],
      layers: withLayerAt(document.layers, layer),
    }),
    { silent: true },
  )
  return layer.name
}
