import { allLayers, findLayer, type PlacedLayer } from '../document/layerTree'
import type { Session } from '../session'
import { openedAlias } from '../session/openedAlias'
import { addDatasetLayer } from './addLayer'
import { linkOf } from './datasourceConnection'

/** A dataset as work that was left behind remembers it: by its file, and by the alias that the file had then. */
export interface DatasetPlace {
  path: string
  alias: string
  dataset: string
}

/** The layer that shows a dataset. It is added when it has gone from the map; `silent`: without being a change of it. */
export async function shownLayer(
  session: Session,
  place: DatasetPlace,
  options: { silent?: boolean } = {},
): Promise<PlacedLayer> {
  const { path, dataset } = place
  const alias = await openedAlias(session, path, place.alias)
  const shown = allLayers(session.document?.layers ?? []).find(
    ({ layer }) => layer.kind === 'vector' && layer.alias === alias && layer.dataset === dataset,
  )
  if (shown) return shown
  const info = await session.data.dataset({ path, dataset })
  const link = linkOf({ alias, server: path })
  const { name } = addDatasetLayer(session, link, info, 'top', undefined, options)
  return findLayer(session.document!, name)
}
