import type { DataLayer, MapDocument, MapLayer } from './types'

/** Gives datasources of the map other aliases, all at once; the layers that show their data follow with their names. */
export const renameAliases = (document: MapDocument, renames: ReadonlyMap<string, string>): MapDocument =>
  changeAliases(document, renames, (layer, alias) => {
    const end = `@${layer.alias}`
    const name = layer.name.endsWith(end) ? `${layer.name.slice(0, -end.length)}@${alias}` : layer.name
    return { ...layer, alias, name, caption: layer.caption === layer.name ? name : layer.caption }
  })

/**
 * The same for a map that is in use, or was: its layers are called otherwise, but keep the names by which callers, edits,
 * walks under way and saved animations know them.
 */
export const renameAliasesInUse = (
  document: MapDocument,
  renames: ReadonlyMap<string, string>,
): MapDocument =>
  changeAliases(document, renames, (layer, alias) => {
    const usual = `${layer.dataset}@${layer.alias}`
    return { ...layer, alias, caption: layer.caption === usual ? `${layer.dataset}@${alias}` : layer.caption }
  })

function changeAliases(
  document: MapDocument,
  renames: ReadonlyMap<string, string>,
  change: (layer: DataLayer, alias: string) => DataLayer,
): MapDocument {
  const visit = (layer: MapLayer): MapLayer => {
    if (layer.kind === 'group') return { ...layer, layers: layer.layers.map(visit) }
    const alias = renames.get(layer.alias)
    return alias === undefined ? layer : change(layer, alias)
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
