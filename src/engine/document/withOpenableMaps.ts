import { allLayers } from './layerTree'
import { newTileLayer } from './newLayer'
import { openable } from './tileSources'
import type { DatasourceLink, MapDocument, MapLayer } from './types'

/** The map as it can be shown here: where nobody has named the source of an online map, an open one takes its place. */
export function withOpenableMaps(document: MapDocument): MapDocument {
  const links = new Map(document.datasources.map((link) => [link.alias, link]))
  const added = new Map<string, DatasourceLink>()
  let isSame = true
  const visit = (layer: MapLayer): MapLayer[] => {
    if (layer.kind === 'group') return [{ ...layer, layers: layer.layers.flatMap(visit) }]
    const link = links.get(layer.alias)
    if (layer.kind !== 'tiles' || !link) return [layer]
    const map = openable({ link, dataset: layer.dataset, source: layer.source })
    if (map?.link === link) return [layer]
    isSame = false
    // Two such layers would draw the same map twice.
    if (!map || added.has(map.link.alias)) return []
    added.set(map.link.alias, map.link)
    const { name, caption, alias, dataset } = newTileLayer(document, map.link.alias, map.dataset)
    return [
      { ...layer, name, caption: layer.caption === layer.name ? caption : layer.caption, alias, dataset },
    ]
  }
  const layers = document.layers.flatMap(visit)
  if (isSame) return document
  const used = new Set(
    allLayers(layers).flatMap(({ layer }) => (layer.kind === 'group' ? [] : [layer.alias])),
  )
  const kept = document.datasources.filter(({ alias }) => used.has(alias) && !added.has(alias))
  return { ...document, layers, datasources: [...kept, ...added.values()] }
}
