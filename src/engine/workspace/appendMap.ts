import { isMarks, withLayerAt } from '../document/layerOrder'
import { freeLayerName } from '../document/newLayer'
import { renameAliases } from '../document/renameAliases'
import type { MapDocument, MapLayer } from '../document/types'
import { transformer } from '../geometry/crs'
import type { Session } from '../session'
import { documentOf, lookFrom } from '../session/place'
import { hasNoData } from './addLayer'
import type { MissingData } from './missingData'
import { openData } from './openData'

/**
 * Lays a saved map over the open one. Its online maps come along only when the open map has none below its data, and the
 * user's marks only when the open map doesn't show them. A map without data looks where the saved one does. Answers what
 * there is to do without.
 */
export async function appendMap(session: Session, read: MapDocument): Promise<MissingData[]> {
  const isFirst = hasNoData(documentOf(session))
  const { document: added, missing } = await openData(session, read, renameAliases)
  session.change((document) => {
    const hasBase = document.layers.some(({ kind }) => kind === 'tiles')
    const shown = new Set(document.layers.map(({ name }) => name))
    let { layers } = document
    const put = (layer: MapLayer, at: number) => {
      layers = withLayerAt(layers, withFreeNames({ ...document, layers }, layer), at)
    }
    for (const layer of added.layers.toReversed())
      if (layer.kind !== 'tiles' && !(isMarks(layer) && shown.has(layer.name))) put(layer, 0)
    for (const layer of added.layers) if (layer.kind === 'tiles' && !hasBase) put(layer, layers.length)
    const aliases = new Set(added.datasources.map(({ alias }) => alias))
    const others = document.datasources.filter(({ alias }) => !aliases.has(alias))
    return { ...document, layers, datasources: [...others, ...added.datasources] }
  })
  const { center, scale } = added.view
  const place = transformer(added.crs, documentOf(session).crs)?.(center) ?? center
  if (isFirst && place.every(Number.isFinite)) lookFrom(session, { center: place, scale })
  return missing
}

/** The layer, and all in it, under names that the map doesn't have yet. */
export function withFreeNames(document: MapDocument, layer: MapLayer): MapLayer {
  const name = freeLayerName(document, layer.name)
  const renamed = { ...layer, name, caption: layer.caption === layer.name ? name : layer.caption }
  if (renamed.kind !== 'group') return renamed
  const inner: MapLayer[] = []
  for (const each of renamed.layers)
    inner.push(withFreeNames({ ...document, layers: [...document.layers, ...inner] }, each))
  return { ...renamed, layers: inner }
}
