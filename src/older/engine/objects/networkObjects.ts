import { DataError } from '@/engine/data/DataError'
import type { DatasetRef } from '@/engine/data/types'
import type { Line } from '@/engine/geometry/types'
import { openDatasetNetwork } from '@/engine/roads/openDatasetNetwork'
import type { Path, Place, RoadNetwork } from '@/engine/roads/RoadNetwork'
import { weighedBy } from '@/engine/roads/weighedBy'
import { geographic } from '@/engine/services/gestures'
import { lastingRef } from '@/engine/session/lastingRef'
import { documentOf, onMap } from '@/engine/session/place'
import type { createSideWork } from '@/engine/worker/sideWork'
import type { FileService } from '@/platform/files/files'
import { sharedVisits } from '../sharedVisits'
import { Handles } from './Handles'
import type { HeldObjects } from './HeldObjects'
import { settingFields } from './settingFields'

interface Point {
  x: number
  y: number
}

/** A network that somebody looks for ways in. */
interface Analyst {
  source?: DatasetRef
  network?: RoadNetwork
  /** Metres from a road within which a place means it. */
  reach: number
}

/** What was found: for each route the shape that shows it, its edges and its length in metres. */
export interface FoundRoutes {
  routes: string[]
  edges: number[][]
  lengths: number[]
  /** For each route the stops in the order in which it comes to them, by their places in the list of points. */
  stops: number[][]
}

/** Metres from a road within which a place means it, where nobody says how many. */
const usualReach = 90

/** Metres from a crossing within which a place means that, not the road beside it. */
const atCrossing = 5

/** Ways and deliveries in a network, for callers who set all up by objects. Points are in the map's numbers. */
export function createNetworkObjects(
  held: HeldObjects,
  files: FileService,
  sideWork: ReturnType<typeof createSideWork>,
) {
  const { session, settings } = held
  const analysts = new Handles<Analyst>('network analysis')
  session.events.on('mapReplaced', () => analysts.letGo())

  const { set } = settingFields(held)
  const loaded = (id: string): Analyst & { network: RoadNetwork } => {
    const { network, ...analyst } = analysts.of(id)
    if (!network) throw new DataError('NotFound', 'No network is loaded')
    return { ...analyst, network }
  }
  const placed = ({ network, reach }: Analyst & { network: RoadNetwork }, points: readonly Point[]) =>
    points.map(({ x, y }): Place => {
      const at = network.about.isOnEarth ? geographic(documentOf(session), [x, y]) : [x, y]
      const place = network.nearest(at, reach)
      if (!place) throw new DataError('NotFound', `No road is within ${reach} m of a point`)
      return network.atNode(place, atCrossing)
    })
  /** With the weights that are asked for. */
  const roadsFor = (analyst: Analyst & { network: RoadNetwork }, parameter: string) =>
    weighedBy(analyst.network, session.data, analyst.source!, settings.of(parameter).weightName as string)
  const pointsOf = (parameter: string) => (settings.of(parameter).points ?? []) as Point[]

  /** Null when one of the places can't be reached. */
  const through = (network: RoadNetwork, places: readonly Place[]): Path | null => {
    const paths = places.slice(1).map((place, n) => network.path(places[n]!, place))
    if (!paths.length || paths.includes(null)) return null
    const found = paths as Path[]
    return {
      length: found.reduce((sum, { length }) => sum + length, 0),
      stretches: found.flatMap(({ stretches }) => stretches),
    }
  }
  const answer = (network: RoadNetwork, ways: readonly { path: Path; stops: number[] }[]): FoundRoutes => {
    const lineOf = ({ stretches }: Path): Line =>
      stretches.flatMap(({ positions }, place) => (place ? positions.slice(1) : positions))
    const shown = (line: Line) => (network.about.isOnEarth ? onMap(documentOf(session), line) : line)
    return {
      routes: ways.map(({ path }) =>
        held.shapes.hold({
          ...{ id: 0, crs: null },
          geometry: { type: 'LineString', coordinates: shown(lineOf(path)) },
        }),
      ),
      edges: ways.map(({ path }) => path.stretches.map(({ edge }) => network.objectOf(edge))),
      lengths: ways.map(({ path }) => path.length),
      stops: ways.map(({ stops }) => stops),
    }
  }

  return {
    JSTransportationAnalystSetting: {
      createObj: async () => settings.hold({}),
      setNetworkDataset: async (id: string, dataset: string) => {
        settings.of(id).source = lastingRef(session, held.datasets.of(dataset))
      },
      // Where a network dataset keeps these is always the same.
      setNodeIDField: set('nodeIDField'),
      setEdgeIDField: set('edgeIDField'),
      setEdgeNameField: set('edgeNameField'),
      setFNodeIDField: set('fNodeIDField'),
      setTNodeIDField: set('tNodeIDField'),
      setTolerance: set('tolerance'),
    },
    JSTransportationAnalystParameter: {
      createObj: async () => settings.hold({}),
      setWeightName: set('weightName'),
      setPoints: set('points'),
      setNodesReturn: set('nodesReturn'),
      setEdgesReturn: set('edgesReturn'),
      setPathGuidesReturn: set('pathGuidesReturn'),
      setRoutesReturn: set('routesReturn'),
      setStopIndexesReturn: set('stopIndexesReturn'),
    },
    JSTransportationAnalyst: {
      createObj: async () => analysts.hold({ reach: usualReach }),
      async setAnalystSetting(id: string, setting: string) {
        const { source, tolerance } = settings.of(setting) as { source?: DatasetRef; tolerance?: number }
        Object.assign(analysts.of(id), { source, reach: tolerance ?? usualReach, network: undefined })
      },
      async load(id: string) {
        const analyst = analysts.of(id)
        if (!analyst.source) throw new DataError('NotFound', 'No network dataset was set')
        analyst.network = await openDatasetNetwork(session, files, sideWork, analyst.source)
        return true
      },
      /** Through all points in their order; no routes when one can't be reached. */
      async findPath(id: string, parameter: string, _flag = false): Promise<FoundRoutes> {
        const analyst = loaded(id)
        const places = placed(analyst, pointsOf(parameter))
        const network = await roadsFor(analyst, parameter)
        const path = through(network, places)
        return answer(network, path ? [{ path, stops: [...places.keys()] }] : [])
      },
      /** One way from each centre that has stops to visit, each stop once. Nobody comes back. */
      async findMTSPPathByPoint2Ds(id: string, parameter: string, centres: Point[], _flag = false) {
        const analyst = loaded(id)
        const network = await roadsFor(analyst, parameter)
        const [starts, stops] = [placed(analyst, centres), placed(analyst, pointsOf(parameter))]
        const distances: number[][] = []
        for (const place of [...starts, ...stops]) {
          distances.push(network.distances(place, [...starts, ...stops]))
          // The map goes on answering meanwhile.
          await new Promise((resolve) => setTimeout(resolve))
        }
        const visits = sharedVisits(distances, starts.length)
        if (!visits) return answer(network, [])
        return answer(
          network,
          visits.flatMap((order, centre) => {
            const path = through(network, [starts[centre]!, ...order.map((stop) => stops[stop]!)])
            return path ? [{ path, stops: order }] : []
          }),
        )
      },
      dispose: async (id: string) => analysts.letGo((_, each) => each === id),
    },
  }
}
