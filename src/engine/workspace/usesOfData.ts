/** What the saved maps and scenes of an account would miss, and the open map as it is now. */
import type { FileService } from '@/platform/files/files'
import { isInside, lastName } from '@/platform/files/path'
import { fieldsIn } from '../data/condition'
import type { DatasetRef } from '../data/types'
import { type LayerRecord, layerRecord } from '../document/layerRecord'
import { layersShowing } from '../document/layersShowing'
import { fileOf } from '../document/sceneXml'
import type { MapDocument, MapLayer } from '../document/types'
import type { SceneLayer } from '../scene/types'
import type { Session } from '../session'
import { isMoved } from '../session/lastingRef'
import { fieldsOf } from '../theme/themeKinds'
import { mapsUsing } from './savedMap'
import { findScene, listedScenes } from './sceneShelf'

/** A layer that tells of a field or chooses its objects by it. */
export interface FieldUse {
  /** Empty for a map that nobody has named yet. */
  map: string
  layer: LayerRecord
  as: 'theme' | 'label' | 'filter'
}

/** The names of the maps that show one of these datasets of a file. One that nobody has named yet isn't among them. */
export async function mapsShowing(
  session: Session,
  files: FileService,
  path: string,
  datasets: readonly string[],
): Promise<string[]> {
  const maps = await allMaps(session, files, path)
  const shown = maps.filter((map) =>
    datasets.some((dataset) => layersShowing(map, { path, dataset }).length > 0),
  )
  return [...new Set(shown.map(({ name }) => name))].filter(Boolean)
}

/** The scenes that show something of these files and folders, or only these datasets of them. */
export function scenesShowing(
  files: FileService,
  account: string,
  paths: readonly string[],
  datasets?: readonly string[],
): Promise<string[]> {
  return scenesWith(files, account, ({ source }) => {
    const file = fileOf(source)
    if (!file || !paths.some((path) => isInside(file, path))) return false
    return !datasets || ('data' in source && datasets.includes(source.data.dataset))
  })
}

/** The scenes whose houses have their height, or the shape of their roofs, from a field. */
export const scenesBuiltBy = (
  files: FileService,
  account: string,
  ref: DatasetRef,
  field: string,
): Promise<string[]> =>
  scenesWith(
    files,
    account,
    (layer) =>
      layer.kind === 'regions' &&
      'data' in layer.source &&
      isMoved({ from: ref }, layer.source.data) &&
      [layer.height, layer.roofHeight].some((height) => isField(height, field)),
  )

/** As the account lists them. One that can't be read is left out. */
async function scenesWith(
  files: FileService,
  account: string,
  isMeant: (layer: SceneLayer) => boolean,
): Promise<string[]> {
  const names = await listedScenes(files, account)
  const found = await Promise.all(
    names.map((name) =>
      findScene(files, account, name).then(
        (scene) => scene?.document.layers.some(isMeant),
        (error: Error) => console.warn(`Nobody knows what the scene ${name} shows: ${error.message}`),
      ),
    ),
  )
  return names.filter((_, place) => found[place])
}

export async function usesOfField(
  session: Session,
  files: FileService,
  ref: DatasetRef,
  field: string,
): Promise<FieldUse[]> {
  const maps = await allMaps(session, files, ref.path)
  const uses = maps.flatMap((map) =>
    layersShowing(map, ref).flatMap((placed) =>
      waysOf(placed.layer, field).map((as): FieldUse => ({ map: map.name, layer: layerRecord(placed), as })),
    ),
  )
  // The open map may have been saved with the same layer.
  return [...new Map(uses.map((use) => [`${use.map}\n${use.layer.path}\n${use.as}`, use])).values()]
}

async function allMaps(
  { account, document }: Session,
  files: FileService,
  path: string,
): Promise<MapDocument[]> {
  const saved = [...(await mapsUsing(files, account, path))].map(([file, map]) => ({
    ...map,
    name: lastName(file).replace(/\.xml$/i, ''),
  }))
  return document ? [document, ...saved] : saved
}

function waysOf(layer: MapLayer, field: string): FieldUse['as'][] {
  if (layer.kind !== 'vector') return []
  const { theme, filter } = layer
  const has = (names: readonly string[]) => names.some((name) => isField(name, field))
  const isTold = has(fieldsOf(theme))
  return [
    ...(isTold ? [theme && 'label' in theme ? ('label' as const) : ('theme' as const)] : []),
    ...(has(fieldsIn(filter)) ? (['filter'] as const) : []),
  ]
}

const isField = (name: unknown, field: string): boolean =>
  typeof name === 'string' && name.toLowerCase() === field.toLowerCase()
