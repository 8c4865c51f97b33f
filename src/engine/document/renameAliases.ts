import type { MapDocument, MapLayer } from './types'

/** Gives datasources of the map other aliases, all at once; the layers that show their data follow with their names. */
export function renameAliases(document: MapDocument, renames: ReadonlyMap<string, string>): MapDocument {
  const visit = (layer: MapLayer): MapLayer => {
    if (layer.kind === 'group') return { ...layer, layers: layer.layers.map(visit) }
    const alias = renames.get(layer.alias)
    if (alias === undefined) return layer
    const end = `@${layer.alias}`
    const name = layer.name.endsWith(end) ? `${layer.name.slice(0, -end.length)}@${alias}` : layer.name
    return { ...layer, alias, name, caption: layer.caption === layer.name ? name : layer.caption }
  }
  return {
    ...document,
    datasources: document.datasources.map((link) => ({
      ...link,
      alias: renames.get(link.alias) ?? link.alias,
    })),
    layers: document.layers.map(visit),
  }
}
