/** What the maps of an account would miss: the saved ones, and the open one as it is now. */
import type { FileService } from '@/platform/files/files'
import { lastName } from '@/platform/files/path'
import { fieldsIn } from '../data/condition'
import type { DatasetRef } from '../data/types'
import { documentFromXml } from '../document/documentXml'
import { type LayerRecord, layerRecord } from '../document/layerRecord'
import { layersShowing } from '../document/layersShowing'
import type { MapDocument, MapLayer } from '../document/types'
import type { Session } from '../session'
import { fieldsOf } from '../theme/themeKinds'
import { accountOf, savedMaps } from './savedMap'

/** A layer that tells of a field or chooses its objects by it. */
export interface FieldUse {
  /** Empty for a map that nobody has named yet. */
  map: string
  layer: LayerRecord
  as: 'theme' | 'label' | 'filter'
}

/** The names of the maps that show one of these datasets. One that nobody has named yet isn't among them. */
export async function mapsShowing(
  session: Session,
  files: FileService,
  refs: readonly DatasetRef[],
): Promise<string[]> {
  const names = refs.map(({ dataset }) => dataset)
  const maps = await mapsNaming(names, session, files)
  const shown = maps.filter((map) => refs.some((ref) => layersShowing(map, ref).length > 0))
  return [...new Set(shown.map(({ name }) => name))].filter(Boolean)
}

export async function usesOfField(
  session: Session,
  files: FileService,
  ref: DatasetRef,
  field: string,
): Promise<FieldUse[]> {
  const maps = await mapsNaming([field], session, files)
  const uses = maps.flatMap((map) =>
    layersShowing(map, ref).flatMap((placed) =>
      waysOf(placed.layer, field).map((as): FieldUse => ({ map: map.name, layer: layerRecord(placed), as })),
    ),
  )
  // The open map may have been saved with the same layer.
  return [...new Map(uses.map((use) => [`${use.map}\n${use.layer.path}\n${use.as}`, use])).values()]
}

/** The open map, and the saved ones in whose text one of these names stands: an account may have hundreds of large maps. */
async function mapsNaming(
  names: readonly string[],
  { account, document }: Session,
  files: FileService,
): Promise<MapDocument[]> {
  const saved = await Promise.all(
    (await savedMaps(files, account)).map(async (path): Promise<MapDocument[]> => {
      try {
        const text = await files.readText(path)
        if (!names.some((name) => mayName(text, name))) return []
        const map = documentFromXml(text, accountOf(path))
        return [{ ...map, name: lastName(path).replace(/\.xml$/i, '') }]
      } catch (error) {
        console.warn(`Nobody knows what ${path} shows: ${error}`)
        return []
      }
    }),
  )
  return [...(document ? [document] : []), ...saved.flat()]
}

/** Some signs are written in other ways in a file. */
const mayName = (text: string, name: string): boolean =>
  /[&<>"']/.test(name) || text.toLowerCase().includes(name.toLowerCase())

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
