/*
 * Turns longitudes and latitudes into geometries and writes them to a dataset. `shapesOf` builds
 * the shapes, `inDataset` brings them into the dataset's coordinates, and `storeShapes` writes
 * them through the editor if a layer shows the dataset, or else straight to the data.
 * `storeShapes` converts nothing itself, so its shapes must have gone through `inDataset` or be in
 * those coordinates already.
 */
import { DataError } from '../data/DataError'
import type { Feature, Value } from '../data/types'
import { allLayers } from '../document/layerTree'
import { editLayer, showLayer } from '../edit/EditLayer'
import { editorOf } from '../edit/Editor'
import { soundShape } from '../edit/soundShape'
import { transformer, wgs84 } from '../geometry/crs'
import { isOnEarth } from '../geometry/localPlane'
import { mapPositions } from '../geometry/mapPositions'
import type { Geometry, Position } from '../geometry/types'
import type { Session } from '../session'
import type { DatasetPlace } from '../workspace/shownLayer'

export type DrawnShape = 'points' | 'line' | 'area'

/** What longitudes and latitudes make; nothing while they are too few. */
export function shapesOf(shape: DrawnShape, places: readonly Position[]): Geometry[] {
  if (shape === 'points') return places.map((coordinates) => ({ type: 'Point', coordinates }))
  if (shape === 'line') return places.length > 1 ? [{ type: 'LineString', coordinates: [...places] }] : []
  // A ring has to end where it begins, so three places make four positions.
  return places.length > 2 ? [{ type: 'Polygon', coordinates: [[...places, places[0]!]] }] : []
}

/** The same shapes as the dataset holds them. */
export async function inDataset(
  session: Session,
  ref: DatasetPlace,
  shapes: Geometry[],
): Promise<Geometry[]> {
  const { crs } = await session.data.dataset(ref)
  if (!isOnEarth(crs))
    throw new DataError('Unplaced', `Nobody knows where on the earth "${ref.dataset}" lies`)
  // Without a transformer, the shapes keep their coordinates.
  const way = transformer(wgs84, crs)
  const sound = await Promise.all(shapes.map((shape) => soundShape(way ? mapPositions(shape, way) : shape)))
  // Shapes that come back as null drop out, so the answer may be shorter than what was given, or
  // empty.
  return sound.filter((shape) => shape !== null)
}

/** Writes shapes as new objects: all of them or none, and as one step of the map's history where the map shows them. */
export async function storeShapes(
  session: Session,
  ref: DatasetPlace,
  shapes: readonly Geometry[],
  values: Record<string, Value> = {},
): Promise<void> {
  const features = shapes.map((geometry): Omit<Feature, 'id'> => ({ geometry, values }))
  const shown = allLayers(session.document?.layers ?? []).find(
    ({ layer }) => layer.kind === 'vector' && layer.alias === ref.alias && layer.dataset === ref.dataset,
  )
  if (shown) {
    const layer = await editLayer(session, shown.path)
    showLayer(session, layer.path)
    const added = features.map((after) => ({ layer, id: 0, before: null, after: { ...after, id: 0 } }))
    await editorOf(session).write(added)
    return
  }
  await session.data.append({ path: ref.path, dataset: ref.dataset }, features)
  // Told only after the append has succeeded; a failure leaves by the rejection above.
  session.dataChanged(ref.path, ref.dataset)
}
