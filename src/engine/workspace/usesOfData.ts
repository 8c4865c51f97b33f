/** What the maps of an account would miss: the saved ones, and the open one as it is now. */
import type { FileService } from '@/platform/files/files'
import { lastName } from '@/platform/files/path'
import { fieldsIn } from '../data/condition'
import type { DatasetRef } from '../data/types'
import { type LayerRecord, layerRecord } from '../document/layerRecord'
import { layersShowing } from '../document/layersShowing'
import type { MapDocument, MapLayer } from '../document/types'
import type { Session } from '../session'
import { fieldsOf } from '../theme/themeKinds'
import { readSavedMap, savedMaps } from './savedMap'

/** A layer that tells of a field or chooses its objects by it. */
export interface FieldUse {
  /** Empty for a map that nobody has named yet. */
  map: string
  layer: LayerRecord
  as: 'theme' | 'label' | 'filter'
}

/** The names of the maps that show one of these datasets. */
export async function mapsShowing(
  session: Session,
  files: FileService,
  refs: readonly DatasetRef[],
): Promise<string[]> {
  const maps = await allMaps(session, files)
  const shown = maps.filter((map) => refs.some((ref) => layersShowing(map, ref).length > 0))
  return [...new Set(shown.map(({ name }) => name))]
}

export async function usesOfField(
  session: Session,
  files: FileService,
  ref: DatasetRef,
  field: string,
): Promise<FieldUse[]> {
  const maps = await allMaps(session, files)
  const uses = maps.flatMap((map) =>
    layersShowing(map, ref).flatMap((placed) =>
      waysOf(placed.layer, field).map((as): FieldUse => ({ map: map.name, layer: layerRecord(placed), as })),
    ),
  )
  // The open map may have been saved with the same layer.
  return [...new Map(uses.map((use) => [`${use.map}\n${use.layer.path}\n${use.as}`, use])).values()]
}

async function allMaps({ account, document }: Session, files: FileService): Promise<MapDocument[]> {
  const maps: MapDocument[] = document ? [document] : []
  for (const path of await savedMaps(files, account))
    await readSavedMap(files, path).then(
      (map) => maps.push({ ...map, name: lastName(path).replace(/\.xml$/i, '') }),
      (error: Error) => console.warn(`Nobody knows what ${path} shows: ${error.message}`),
    )
  return maps
}

function waysOf(layer: MapLayer, field: string): FieldUse['as'][] {
  if (layer.kind !== 'vector') return []
  const { theme, filter } = layer
  const has = (names: readonly string[]) => names.some((name) => name.toLowerCase() === field.toLowerCase())
  const isTold = has(fieldsOf(theme))
  return [
    ...(isTold ? [theme && 'label' in theme ? ('label' as const) : ('theme' as const)] : []),
    ...(has(fieldsIn(filter)) ? (['filter'] as const) : []),
  ]
}
