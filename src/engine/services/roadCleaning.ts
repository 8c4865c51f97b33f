import { truePlanes } from '../analysis/truePlane'
import { DataError } from '../data/DataError'
import type { Feature } from '../data/types'
import { allLayers } from '../document/layerTree'
import { type EditLayer, editLayer } from '../edit/EditLayer'
import { editorOf } from '../edit/Editor'
import { objectAt } from '../edit/objectAt'
import { boundsOf } from '../geometry/bounds'
import { isGeographic } from '../geometry/crs'
import { nearestOn } from '../geometry/nearest'
import { reverse } from '../geometry/reverse'
import type { Geometry, Position } from '../geometry/types'
import { extendRoad, smoothRoad, splitRoadAt, splitRoadBy, thinRoad, trimRoad } from '../roads/cleanRoad'
import type { Session } from '../session'
import { finger } from '../view/finger'
import type { ScreenPoint } from '../view/types'
import type { TrackedObjects } from './editing'
import type { RoadDataset } from './roadCollecting'

interface Road {
  layer: EditLayer
  feature: Feature
}

/** Metres by which a vertex may lie beside the line that can do without it. */
const unseen = 1
/** Positions closer than this are the same one, in the units of the data. */
const closeBy = ({ crs }: EditLayer) => (isGeographic(crs) ? 1e-7 : 0.01)

/** Blue and orange, as style records have them. */
const looks = {
  first: JSON.stringify({ LineWidth: 1.2, LineColor: 0xffff6f1e }),
  second: JSON.stringify({ LineWidth: 1.2, LineColor: 0xff007cf5 }),
}

/**
 * Cleans up the roads of one dataset. Each operation is written at once and is one step for undo. False: nothing has
 * changed. Places come as points of the screen.
 */
export function createRoadCleaning(
  session: Session,
  track: (objects: TrackedObjects[], clear: boolean) => Promise<unknown>,
) {
  const editor = editorOf(session)

  const layerOf = ({ datasourceName, datasetName }: RoadDataset): Promise<EditLayer> => {
    const shown = allLayers(session.document?.layers ?? []).find(
      ({ layer }) =>
        layer.kind === 'vector' && layer.alias === datasourceName && layer.dataset === datasetName,
    )
    if (!shown) throw new DataError('NotFound', `The map doesn't show ${datasetName}`)
    return editLayer(session, shown.path)
  }

  const roadOf = async (dataset: RoadDataset, id: number): Promise<Road> => {
    const { path } = await layerOf(dataset)
    const road = await editor.find(path, id)
    if (!road) throw new DataError('NotFound', `The road ${id} is no longer there`)
    return road
  }

  /** The road under a point of the screen, and the place on it; null beside all roads. */
  const roadAt = async (
    dataset: RoadDataset,
    point: ScreenPoint,
    but?: number,
  ): Promise<(Road & { at: Position }) | null> => {
    const { view } = session
    if (!view) return null
    const { path } = await layerOf(dataset)
    const touch = { screen: point, map: view.toMap(point), tolerance: finger * view.pixel() }
    const road = await objectAt(
      session,
      editor.pending,
      touch,
      ({ layer, feature }) => layer.path === path && feature.id !== but && isLine(feature.geometry),
    )
    if (!road) return null
    const { position } = nearestOn(road.layer.toMap(road.feature.geometry!), touch.map)
    return { ...road, at: road.layer.toData(position) }
  }

  const clean = async (road: Road | null, work: (shape: Geometry) => Geometry[]): Promise<boolean> => {
    if (!road || !isLine(road.feature.geometry)) return false
    const { layer, feature } = road
    const [own, ...others] = work(feature.geometry!)
    if (others.length === 0 && JSON.stringify(own) === JSON.stringify(feature.geometry)) return false
    await editor.write([
      { layer, id: feature.id, before: feature, after: { ...feature, geometry: own } },
      ...others.map((geometry) => ({ layer, id: 0, before: null, after: { ...feature, id: 0, geometry } })),
    ])
    return true
  }

  return {
    smoothLine: async ({ id, smooth, ...dataset }: RoadDataset & { id: number; smooth: number }) =>
      clean(await roadOf(dataset, id), (shape) => smoothRoad(shape, smooth)),
    changeLineDirection: async ({ id, ...dataset }: RoadDataset & { id: number }) =>
      clean(await roadOf(dataset, id), (shape) => [reverse(shape)]),
    async resampleLine({ id, ...dataset }: RoadDataset & { id: number }) {
      const road = await roadOf(dataset, id)
      return clean(road, (shape) => {
        const planes = truePlanes(road.layer.crs, boundsOf(shape))
        const first = [boundsOf(shape).left, boundsOf(shape).bottom]
        return thinRoad(shape, planes?.at(first).there ?? ((position) => position), unseen)
      })
    },

    /** The second road cuts the first one. */
    async lineSplitByLine({ id1, id2, ...dataset }: RoadDataset & { id1: number; id2: number }) {
      const [road, knife] = [await roadOf(dataset, id1), await roadOf(dataset, id2)]
      const cut = knife.feature.geometry
      return cut !== null && clean(road, (shape) => splitRoadBy(shape, cut, closeBy(road.layer)))
    },
    async pointSplitLine({ point, ...dataset }: RoadDataset & { point: ScreenPoint }) {
      const road = await roadAt(dataset, point)
      return clean(road, (shape) => splitRoadAt(shape, road!.at, closeBy(road!.layer)))
    },
    /** The road under the point runs on to the one named by its id. */
    async extendLine({ point, id, ...dataset }: RoadDataset & { point: ScreenPoint; id: number }) {
      const base = (await roadOf(dataset, id)).feature.geometry
      const road = await roadAt(dataset, point, id)
      return base !== null && clean(road, (shape) => extendRoad(shape, base, road!.at, closeBy(road!.layer)))
    },
    /** The road under the point ends at the one named by its id; the touched part goes. */
    async trimLine({ point, id, ...dataset }: RoadDataset & { point: ScreenPoint; id: number }) {
      const base = (await roadOf(dataset, id)).feature.geometry
      const road = await roadAt(dataset, point, id)
      return base !== null && clean(road, (shape) => trimRoad(shape, base, road!.at, closeBy(road!.layer)))
    },

    /** Marks a chosen road; the second one in another colour. False beside all roads. */
    async drawSelectedLineOnTrackingLayer(
      line: RoadDataset & { id?: number; point?: ScreenPoint; secondLine?: boolean },
    ): Promise<boolean> {
      const { id, point, secondLine = false } = line
      const { path } = await layerOf(line)
      const chosen = point ? (await roadAt(line, point))?.feature.id : id
      if (chosen === undefined) return false
      const style = looks[secondLine ? 'second' : 'first']
      await track([{ layerPath: path, ids: [chosen], style }], !secondLine)
      return true
    },
  }
}

const isLine = (geometry: Geometry | null) => geometry?.type.endsWith('LineString') ?? false
