import type { FileService } from '@/platform/files/files'
import { allLayers } from '../document/layerTree'
import type { MapDocument } from '../document/types'
import type { Session } from '../session'
import { belowUsers, readSavedMap, readSidecar, savedMaps } from './savedMap'

/** What users have called the layers that show the datasets of a file, by dataset: on the open map and the saved ones. */
export async function namesOnMaps(
  { account, document, mapPath }: Session,
  files: FileService,
  path: string,
): Promise<Record<string, string[]>> {
  const saved = (await savedMaps(files, account)).filter((map) => map !== mapPath)
  const maps = await Promise.all(saved.map((map) => mapWith(files, map, path)))
  const names: Record<string, string[]> = {}
  for (const [dataset, caption] of [...maps, document].flatMap((map) => (map ? namesOn(map, path) : []))) {
    names[dataset] ??= []
    if (!names[dataset].includes(caption)) names[dataset].push(caption)
  }
  return names
}

/** A saved map, if it uses this file and can be read. */
async function mapWith(files: FileService, map: string, path: string): Promise<MapDocument | undefined> {
  try {
    const { Datasources = [] } = await readSidecar(files, map)
    const isUsed = Datasources.some(({ Server }) => Server === belowUsers(path))
    return isUsed ? await readSavedMap(files, map) : undefined
  } catch (error) {
    console.warn(`${map} can't be asked for the names of its layers: ${error}`)
    return undefined
  }
}

function namesOn({ layers, datasources }: MapDocument, path: string): [dataset: string, caption: string][] {
  const aliases = datasources.filter(({ server }) => server === path).map(({ alias }) => alias)
  return allLayers(layers).flatMap(({ layer }) => {
    if (layer.kind === 'group' || !aliases.includes(layer.alias)) return []
    const { caption, name, dataset, alias } = layer
    return [name, `${dataset}@${alias}`].includes(caption) ? [] : [[dataset, caption]]
  })
}
