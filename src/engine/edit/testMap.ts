/** A small map with real data files in memory and fingers that tests move. */
import type { Channel, Remote } from '@/platform/worker/channel'
import { DatasetType } from '../codes/DatasetType'
import { EngineType } from '../codes/EngineType'
import { DataFiles } from '../data/DataFiles'
import type { DataStore } from '../data/storage/DataHandle'
import { memoryStore } from '../data/storage/memoryStore'
import type { DataService, Feature, Field } from '../data/types'
import { layerSystem } from '../document/layerSystem'
import { newLayer } from '../document/newLayer'
import { newMap } from '../document/newMap'
import type { VectorLayer } from '../document/types'
import { wgs84 } from '../geometry/crs'
import type { CoordinateSystem, Geometry, Line, Position } from '../geometry/types'
import type { Session } from '../session'
import { createSession } from '../session/createSession'
import { boundsOf, type Camera, toMap, toScreen } from '../view/camera'
import { createSnapping } from '../view/snapping'
import type { DrawnMap, LayerHits, OverlayItem, ScreenPoint, Touch, TouchTool } from '../view/types'
import { runSideJob } from '../worker/sideJobs'

export const fieldPath = '/Quorvi/User/Customer/Data/Datasource/Field.pqb'

/** Half the width of a finger, in map units. */
const tolerance = 0.0012

/**
 * What a test holds on to: the session under test, what its tools have put on the view, and
 * fingers to work them with. The maps are the view's own live ones, so they can be read again
 * after each touch.
 */
export interface TestMap {
  session: Session
  /** What lies above the map, by group. */
  overlays: Map<string, OverlayItem[]>
  /**
   * Ids by layer name; a layer with nothing hidden has no entry.
   */
  hidden: Map<string, number[]>
  /** What every touch finds in the picture, by layer: there is none here. */
  painted: Map<string, LayerHits>
  /** Touches at positions of the map; they settle when all that they caused is done. */
  tap(...positions: Line): Promise<void>
  /**
   * The first position starts the drag, the others are passed one by one, and the last is also
   * where the finger lifts.
   */
  drag(...positions: Line): Promise<void>
  objects(dataset: string): Promise<Feature[]>
  startSideWorker(): Channel
}

/**
 * A dataset to create and the layer that shows it. Objects are bare geometries, or features with
 * values or style of their own.
 */
export interface TestDataset {
  name: string
  type: VectorLayer['type']
  crs?: CoordinateSystem
  fields?: Field[]
  objects?: (Geometry | Omit<Feature, 'id'>)[]
}

/** In place of a worker, long work happens here. */
export const sideWorkerIn = (store: DataStore): Channel => ({
  // The job runs in the same thread and opens files from the same store as the test's data, so
  // there is nothing to end.
  end() {},
  service: <S>() => ({ run: runSideJob((path) => store.open(path)) }) as Remote<S>,
})

/** 400 × 400 layout units around [0, 0]; one of them is 0.0001 units of the map, which is in WGS 84. */
export async function openTestMap(datasets: TestDataset[]): Promise<TestMap> {
  const store = memoryStore()
  const data = new DataFiles(store)
  await data.createDatasource(fieldPath)
  const session = createSession(data as unknown as Remote<DataService>)
  const datasources = [{ alias: 'Field', server: fieldPath, engineType: EngineType.PQB }]
  session.replace({ ...newMap('Field'), crs: wgs84, datasources })
  await session.openDatasource('Field')
  // One after another, because each new layer is made from the document that already has the
  // layers before it.
  for (const { name, type, crs = wgs84, fields, objects = [] } of datasets) {
    await data.createDataset(fieldPath, { name, type, crs, fields })
    // Only a geometry has a `type` at its top level, which tells it from a feature; it gets empty
    // values.
    const features = objects.map((object) => ('type' in object ? { geometry: object, values: {} } : object))
    await data.append({ path: fieldPath, dataset: name }, features)
    session.change((document) => ({
      ...document,
      layers: [...document.layers, newLayer(document, 'Field', { name, type })],
    }))
  }
  const fingers = testView()
  session.setView(fingers.view)
  // Layers and hidden ids are read through functions, so snapping follows changes that a test
  // makes later.
  const snapping = createSnapping(
    session.data,
    () =>
      session.document!.layers.flatMap((layer) =>
        layer.kind === 'vector' && layer.snapable
          ? [{ layer, path: fieldPath, hidden: fingers.hidden.get(layer.name) ?? [] }]
          : [],
      ),
    () => layerSystem(session.document!),
  )
  const touch = async (position: Position) => {
    // Without a tool that wants snapping, the touch stays exactly where the test put it.
    if (!fingers.tool()?.snaps) return fingers.touch(position)
    // `snapped` answers without waiting, so what lies around the position has to be prepared
    // first.
    await snapping.prepare(position, tolerance)
    return fingers.touch(snapping.snapped(position, tolerance))
  }
  const settled = async () => {
    // Tools may start work without handing back its promise, as `shapeTool` does with `finish`.
    // Twenty turns of the timer queue let such chains run out before the test looks at the result.
    for (let turn = 0; turn < 20; turn++) await new Promise((resolve) => setTimeout(resolve))
  }
  return {
    session,
    overlays: fingers.overlays,
    hidden: fingers.hidden,
    painted: fingers.painted,
    startSideWorker: () => sideWorkerIn(store),
    async tap(...positions) {
      for (const position of positions) {
        // With no tool, or one without `tap`, the optional call skips its argument too, and no
        // touch is made.
        fingers.tool()?.tap?.(await touch(position))
        await settled()
      }
    },
    async drag(from, ...way) {
      const takes = fingers.tool()?.dragStart?.(await touch(from))
      // A tool that answers with something falsy doesn't take the drag, and then gets neither
      // `drag` nor `dragEnd`.
      if (!takes) return
      for (const position of way) fingers.tool()?.drag?.(await touch(position))
      // A drag with a single position ends where it began.
      fingers.tool()?.dragEnd?.(await touch(way.at(-1) ?? from))
      await settled()
    },
    async objects(dataset) {
      const ref = { path: fieldPath, dataset }
      // Reads the first 1000 records at most; larger datasets would come back cut.
      const { rows } = await data.records(ref, { page: 0, size: 1000 })
      return data.features(
        ref,
        rows.map(([id]) => Number(id)),
      )
    },
  }
}

/**
 * Stands in for a drawn map: it remembers overlays, hidden ids and the current tool, and draws
 * nothing.
 */
function testView() {
  // 400 units of 0.0001 make the map 0.04 wide, from -0.02 to 0.02 on both axes.
  const camera: Camera = { center: [0, 0], resolution: 0.0001, rotation: 0, width: 400, height: 400 }
  const overlays = new Map<string, OverlayItem[]>()
  const hidden = new Map<string, number[]>()
  const painted = new Map<string, LayerHits>()
  let tool: TouchTool | null = null
  const view: DrawnMap = {
    id: 1,
    show() {},
    refresh() {},
    // An empty list removes the entry, so a group that was cleared is absent from the map.
    setOverlay: (name, items) => void (items.length ? overlays.set(name, items) : overlays.delete(name)),
    setCallouts() {},
    hide: (layer, ids) => void (ids.length ? hidden.set(layer, ids) : hidden.delete(layer)),
    setTool(next) {
      tool = next
    },
    set() {},
    angle: () => 0,
    slant: () => 0,
    size: () => ({ width: camera.width, height: camera.height }),
    bounds: () => boundsOf(camera),
    center: () => camera.center,
    goal: () => ({}),
    pixel: () => camera.resolution,
    scale: () => 40_000,
    toMap: (point: ScreenPoint) => toMap(camera, point),
    toScreen: (position) => toScreen(camera, position),
    hitsAt: async () => painted,
    async moveTo({ center = camera.center }) {
      camera.center = center
    },
    fit() {},
    follow() {},
    // Drawing is done at once, so overlays that wait for it go away within the turns that a touch
    // waits.
    drawn: async () => {},
  }
  // The screen point is derived from the map position, so the two agree even after `moveTo`.
  const touch = (map: number[]): Touch => ({ map, screen: toScreen(camera, map), tolerance })
  // The tool is handed out through a function because `setTool` replaces it later.
  return { view, overlays, hidden, painted, touch, tool: () => tool }
}

export { DatasetType }
