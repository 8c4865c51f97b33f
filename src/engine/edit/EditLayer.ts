import { DataError } from '../data/DataError'
import type { DatasetRef } from '../data/types'
import { isMarks } from '../document/layerOrder'
import { layerSystem } from '../document/layerSystem'
import { findLayer, hiddenAround, type PlacedLayer, withLayerShown, withVisible } from '../document/layerTree'
import type { VectorLayer } from '../document/types'
import { seenFrom, withinEdges, worldWidth } from '../geometry/aroundEarth'
import { isPlaced, transformer, unknownSystem, wgs84 } from '../geometry/crs'
import { isLocalPlane, isOnEarth } from '../geometry/localPlane'
import { mapPositions } from '../geometry/mapPositions'
import type { CoordinateSystem, Geometry, Position } from '../geometry/types'
import type { MapSession, Session } from '../session'
import { lastingRef } from '../session/lastingRef'
import { documentOf } from '../session/place'

/** A layer whose objects are touched: where they are kept, and the way between their system and the map's. */
export interface EditLayer extends PlacedLayer {
  layer: VectorLayer
  /** Goes along with the dataset, whatever that is called meanwhile. */
  ref: DatasetRef
  crs: CoordinateSystem
  /** Nothing can be written there. */
  isLocked: boolean
  /** Between the edges of the world, also from where the map shows it anew beyond them. */
  toData(position: Position): Position
  fromData(position: Position): Position
  /** The system of the map's numbers here; null while nobody has said where on the earth they lie. */
  earthSystem(): CoordinateSystem | null
  fromMap(geometry: Geometry): Geometry
  /** Where the map shows it, which may look across the edge of the world. */
  toMap(geometry: Geometry): Geometry
}

export async function editLayer(session: Session, path: string): Promise<EditLayer> {
  const { document } = session
  if (!document) throw new Error('No map is open')
  const placed = findLayer(document, path)
  const { layer } = placed
  if (layer.kind !== 'vector') throw new Error(`"${path}" holds no objects that can be touched`)
  if (!session.path(layer.alias)) await session.openDatasource(layer.alias)
  const ref = lastingRef(session, { path: session.path(layer.alias)!, dataset: layer.dataset })
  const { crs, readOnly: isLocked = false } = await session.data.dataset(ref)
  let known: { map: CoordinateSystem; there: Way; back: Way; world: number } | undefined
  /** The map may be given another system while its objects are being edited. */
  const ways = () => {
    const map = layerSystem(session.document ?? document)
    const world = isPlaced(crs) ? worldWidth(map) : Infinity
    if (known?.map !== map) known = { map, there: transformer(map, crs), back: transformer(crs, map), world }
    return known
  }
  const moved = (geometry: Geometry, way: Way) => (way ? mapPositions(geometry, way) : geometry)
  const toData = (position: Position) => {
    const { there, world } = ways()
    const place = withinEdges(position, world)
    return there?.(place) ?? place
  }
  return {
    ...placed,
    layer,
    ref,
    crs,
    isLocked,
    toData,
    fromData: (position) => ways().back?.(position) ?? position,
    earthSystem() {
      const map = ways().map
      const shown = isPlaced(map) ? map : crs
      return isOnEarth(crs) && isOnEarth(shown) ? shown : null
    },
    fromMap: (geometry) => mapPositions(geometry, toData),
    toMap(geometry) {
      const { back, world } = ways()
      const [x] = (session.view?.center() ?? document.view.center) as [number, number]
      return seenFrom(moved(geometry, back), x, world)
    },
  }
}

/** Between longitude and latitude and the map's numbers of a layer; null where they are the same, or nobody knows. */
export const fromEarth = (layer: EditLayer): Way => transformer(wgs84, layer.earthSystem() ?? unknownSystem)
export const toEarth = (layer: EditLayer): Way => transformer(layer.earthSystem() ?? unknownSystem, wgs84)

export function refuseLocked({ layer, isLocked }: EditLayer): void {
  if (isLocked) throw new DataError('ReadOnly', `"${layer.caption}" is locked`)
}

/**
 * Says before anybody draws, or walks for hours, that a layer takes nothing new. What is drawn on a plan that lies nowhere
 * on the earth has no place in data that do.
 */
export function refuseNew({ document }: MapSession, into: EditLayer): void {
  refuseLocked(into)
  const { crs, layer } = into
  if (document && isLocalPlane(layerSystem(document)) && isOnEarth(crs))
    throw new DataError(
      'Unplaced',
      `Nobody knows where on the earth this map lies, as "${layer.caption}" does`,
    )
}

/**
 * What comes into a layer is to be seen there, and no undo of it hides the layer. The user's marks lie on every map: that
 * they show is no change of it.
 */
export function showLayer(session: MapSession, path: string): void {
  const silent = isMarks(findLayer(documentOf(session), path).layer) || 'unasked'
  session.change((document) => withLayerShown(document, path), { silent })
}

/** Shows a layer for as long as somebody looks at it. Answers how to have the map back as it was. */
export function showForNow(session: MapSession, path: string): () => void {
  const hidden = hiddenAround(documentOf(session), path)
  if (!hidden.length) return () => {}
  session.change((document) => withVisible(document, hidden, true), { trial: true })
  return () => session.change((document) => withVisible(document, hidden, false))
}

type Way = ReturnType<typeof transformer>
