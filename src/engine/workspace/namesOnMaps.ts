import type { FileService } from '@/platform/files/files'
import { isNamed } from '../document/isNamed'
import { allLayers } from '../document/layerTree'
import type { MapDocument } from '../document/types'
import type { Session } from '../session'
import { themeOf } from '../theme/themeKinds'
import { mapsUsing } from './savedMap'

/** What users have called the layers that show the datasets of a file, by dataset: on the open map and the saved ones. */
export async function namesOnMaps(
  { account, document, mapPath }: Session,
  files: FileService,
  path: string,
): Promise<Record<string, string[]>> {
  const maps = await mapsUsing(files, account, path)
  if (mapPath) maps.delete(mapPath)
  const names: Record<string, string[]> = {}
  for (const [dataset, caption] of [...maps.values(), document].flatMap((map) =>
    map ? namesOn(map, path) : [],
  )) {
    names[dataset] ??= []
    if (!names[dataset].includes(caption)) names[dataset].push(caption)
  }
  return names
}

/** A thematic layer is called after what it tells of the data, not after the data. */
function namesOn({ layers, datasources }: MapDocument, path: string): [dataset: string, caption: string][] {
  const aliases = datasources.filter(({ server }) => server === path).map(({ alias }) => alias)
  return allLayers(layers).flatMap(({ layer }) => {
    if (layer.kind === 'group' || themeOf(layer) || !aliases.includes(layer.alias)) return []
    return isNamed(layer) ? [[layer.dataset, layer.caption]] : []
  })
}
