/*
 * Finds routes through a road network between places pressed on the map. Loading sets up an engine
 * analyst and a long-press handler, and presses then collect places in map coordinates as stops or
 * centres. A search passes those places to the engine and draws the routes on the same tracking
 * layer as the markers. While a result is shown, further presses are ignored until everything is
 * cleared. The state belongs to the module, so one network is in use at a time.
 */
import {
  type DatasetVector,
  type Geometry,
  GeoPoint,
  type MapControl,
  Point,
  TransportationAnalyst,
  TransportationAnalystParameter,
  TransportationAnalystSetting,
} from '@/bridge/EngineBridge'
import { Const } from '@/constants/Const'
import { words } from '@/language'
import { Toast } from '@/utils/toast'
import { getGeoLineStyle, getGeoStyle, type Progress } from './networkStyles'

interface Place {
  x: number
  y: number
}
interface Model {
  mapControl: MapControl
  analyst: InstanceType<typeof TransportationAnalyst>
  kind: string
  progress: Progress
}

let model: Model | undefined
/**
 * Destinations for both kinds of search; the centres below are used by findMTSPPath alone.
 */
let stops: Place[] = []
let centers: Place[] = []
/** What a long press adds. */
let adds: 'center' | 'dist' | '' = ''
/** A result stays until it is cleared. */
let isShown = false

function isReady(): boolean {
  if (!model) Toast.show(words().Workspace_Tools.LOAD_NETWORK_FIRST)
  return model !== undefined
}

async function add(at: Place): Promise<void> {
  // A press while a result is shown is dropped without a message.
  if (!isReady() || !model || isShown) return
  // A delivery network has two sorts of place, so the user must first have chosen one through
  // setCenter or setDist. A plain route has stops only and ignores that choice.
  if (model.kind === Const.NETWORK_TSP && !adds) return Toast.show(words().Workspace_Tools.CHOOSE_TARGET_KIND)
  const map = await model.mapControl.getMap()
  const pressed = await new Point().createObj(at.x, at.y)
  // The press comes in screen pixels, but the map can be moved before the search, so the place is
  // stored in map coordinates.
  const place = pressed && (await map?.pixelToMap(pressed))
  const shape = place && (await new GeoPoint().createObj(place.x, place.y))
  if (!place || !shape) return Toast.show(words().Workspace_Tools.TARGET_NOT_ADDED)
  // Centres are marked in blue, stops in red.
  const isCenter = model.kind === Const.NETWORK_TSP && adds === 'center'
  ;(isCenter ? centers : stops).push(place)
  await shape.setStyle(await (isCenter ? getGeoStyle(15, 15, 0, 0, 255) : getGeoStyle(15, 15, 255, 0, 0)))
  await (await map?.getTrackingLayer())?.add(shape, '')
}

type Parameter = InstanceType<typeof TransportationAnalystParameter>
interface Found {
  routes?: readonly Geometry[]
}

async function find(ask: (parameter: Parameter) => Promise<Found | undefined>): Promise<void> {
  if (!model) return
  // Held in a local so that the callback that was told of the start is also told of the end, even
  // if the model is replaced while the search is waiting.
  const { progress } = model
  progress(true, words().Analyst_Prompt.ANALYSING)
  try {
    const parameter = await new TransportationAnalystParameter().createObj()
    await parameter?.setWeightName('length')
    await parameter?.setPoints(stops)
    await parameter?.setRoutesReturn(true)
    const found = parameter && (await ask(parameter))
    // What was picked stays where it is: another point may lead there.
    if (!found?.routes?.length) return Toast.show(words().Workspace_Tools.NO_ROUTE)
    await transportationAnalyst.display(found)
  } finally {
    progress(false)
  }
}

/** Ways through a road network between places that are pressed long on the map. */
export const transportationAnalyst = {
  /** True once the network can be asked. The view isn't needed. */
  async loadModel(
    _mapView: unknown,
    mapControl: MapControl,
    network: DatasetVector,
    kind?: string,
    progress: Progress = () => {},
  ): Promise<boolean | undefined> {
    if (!kind) {
      Toast.show(words().Workspace_Tools.SET_NETWORK_KIND)
      return undefined
    }
    // Refused before anything is disposed, so a wrong kind leaves the network that is already
    // loaded in place.
    if (kind !== Const.NETWORK_ROUTE && kind !== Const.NETWORK_TSP) return false
    await transportationAnalyst.dispose()
    const setting = await new TransportationAnalystSetting().createObj()
    const analyst = await new TransportationAnalyst().createObj()
    if (!setting || !analyst) return false
    await setting.setNetworkDataset(network)
    await analyst.setAnalystSetting(setting)
    // Anything but true counts as failure. The model is set only after this, so a failed load
    // leaves the module without a network and later searches ask for one.
    if ((await analyst.load()) !== true) return false
    model = { mapControl, analyst, kind, progress }
    await transportationAnalyst.addGestureDetector()
    return true
  },
  setCenter() {
    adds = 'center'
    Toast.show(words().Workspace_Tools.PLACE_CENTER)
  },
  setDist() {
    adds = 'dist'
    Toast.show(words().Workspace_Tools.PLACE_DELIVERY)
  },
  addNode: (place: Place) => void stops.push(place),
  getNodes: (): readonly Place[] => stops,
  /** Draws the routes of an answer. */
  async display({ routes = [] }: Found = {}): Promise<false | undefined> {
    const map = await model?.mapControl.getMap()
    const tracking = await map?.getTrackingLayer()
    if (!tracking) return false
    const style = await getGeoLineStyle(1, 255, 80, 0)
    for (const route of routes) {
      await route.setStyle(style)
      await tracking.add(route, 'result')
    }
    // An empty answer doesn't undo an earlier one: once routes are drawn, this stays true until
    // clear() resets it.
    isShown ||= routes.length > 0
    await map?.refresh()
  },
  getGeoStyle,
  getGeoLineStyle,
  async findPath(): Promise<void> {
    if (!isReady()) return
    if (stops.length === 0) return Toast.show(words().Workspace_Tools.PLACE_DESTINATION)
    await find(async (parameter) => model?.analyst.findPath(parameter, false))
  },
  /** From each centre one way; every stop is visited once. */
  async findMTSPPath(): Promise<void> {
    if (!isReady()) return
    if (centers.length === 0) return Toast.show(words().Workspace_Tools.PLACE_CENTER)
    if (stops.length === 0) return Toast.show(words().Workspace_Tools.PLACE_DESTINATION)
    await find(async (parameter) => model?.analyst.findMTSPPathByPoint2Ds(parameter, centers, false))
  },
  async clear(): Promise<void> {
    // The lists and the flag are reset before the first wait, so they are empty even while the map
    // is still being cleared. The chosen sort of place in `adds` survives a clear and is reset by
    // dispose().
    stops = []
    centers = []
    isShown = false
    await (await (await model?.mapControl.getMap())?.getTrackingLayer())?.clear()
  },
  async dispose(): Promise<void> {
    // Clearing, removing the detector and disposing the analyst all go through the model, so it is
    // dropped only after them.
    await transportationAnalyst.clear()
    await transportationAnalyst.deleteGestureDetector()
    await model?.analyst.dispose()
    model = undefined
    adds = ''
  },
  addGestureDetector: async () =>
    model?.mapControl.setGestureDetector({ longPressHandler: (at) => void add(at) }),
  deleteGestureDetector: async () => model?.mapControl.deleteGestureDetector(),
}
/**
 * These work without their object because they touch module variables and never `this`.
 */
export const { setCenter, setDist } = transportationAnalyst
