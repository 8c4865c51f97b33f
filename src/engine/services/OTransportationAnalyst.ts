import { files as deviceFiles, type FileService } from '@/platform/files/files'
import { EngineType } from '../codes/EngineType'
import type { DatasetRef } from '../data/types'
import { Steps } from '../edit/Steps'
import type { Line, Position } from '../geometry/types'
import { wayAlong } from '../roads/metresPerDegree'
import { openDatasetNetwork } from '../roads/openDatasetNetwork'
import type { Path, Place, RoadNetwork } from '../roads/RoadNetwork'
import { visitingOrder } from '../roads/visitingOrder'
import { weighedBy } from '../roads/weighedBy'
import type { Session } from '../session'
import { lastingRef } from '../session/lastingRef'
import { openedAlias } from '../session/openedAlias'
import { openedDataset } from '../session/openedDataset'
import { documentOf, onMap } from '../session/place'
import { finger } from '../view/finger'
import type { OverlayItem, ScreenPoint } from '../view/types'
import { createSideWork } from '../worker/sideWork'
import { addDatasetLayer } from '../workspace/addLayer'
import { geographic } from './gestures'

export interface NetworkSource {
  alias?: string
  server?: string
  engineType?: number
}

/** How a network is to be used. Lengths and names always stand in the same fields of a network dataset. */
export interface NetworkSetting {
  networkDataset?: string
  /** Metres from a road within which a tap means it. */
  tolerance?: number
}

/** What was found: keys of the edges in their dataset, in their order, and metres. */
export interface FoundPath {
  edges: number[]
  length: number
  /** Between how many places it was looked for. */
  stations: number
}

const colors = {
  start: '#2E9E4F',
  node: '#1E6FFF',
  end: '#E53935',
  barrier: '#1F2430',
} as const

interface Mark {
  kind: keyof typeof colors
  label: string
  place: Place
}

/** Groups of what is drawn above the map. */
const [marksGroup, pathGroup] = ['stations', 'path']
const pathLook = { line: { symbol: 0, width: 1.6, color: '#1E6FFF', opacity: 0.75 } }

/** Finds ways through a road network between places that were tapped on the map, and draws them there. */
export function createOTransportationAnalyst(
  session: Session,
  files: FileService = deviceFiles,
  sideWork = createSideWork(session.data, files),
) {
  let network: RoadNetwork | null = null
  let source: DatasetRef | undefined
  let reach = 0
  /** The stations in the order in which the last search has visited them. */
  let visited: readonly Mark[] = []
  const marks = new Steps<Mark>(() => {
    visited = []
    session.view?.setOverlay(pathGroup, [])
    drawMarks()
  })
  session.events.on('mapReplaced', () => {
    network = null
    marks.clear()
  })

  const shown = (line: Line) => (network?.about.isOnEarth ? onMap(documentOf(session), line) : line)
  const placed = (point: ScreenPoint): Position => {
    const place = session.view!.toMap(point)
    return network?.about.isOnEarth ? geographic(documentOf(session), place) : place
  }

  const last = (kind: Mark['kind']) => marks.done.findLast((mark) => mark.kind === kind)
  /** In the order in which they are to be visited. */
  const stations = (): Mark[] => {
    const nodes = marks.done.filter(({ kind }) => kind === 'node')
    return [last('start'), ...nodes, last('end')].filter((mark) => mark !== undefined)
  }
  const barriers = () => marks.done.filter(({ kind }) => kind === 'barrier').map(({ place }) => place)

  function drawMarks(): void {
    const all = visited.length ? visited : stations()
    const numbered = all.length > 1 && all.some(({ kind }) => kind === 'node')
    const items = [...marks.done.filter(({ kind }) => kind === 'barrier'), ...all].map(
      (mark): OverlayItem => ({
        geometry: { type: 'Point', coordinates: shown([mark.place.position])[0] },
        style: { marker: { symbol: 0, size: 5, color: colors[mark.kind], angle: 0, opacity: 1 } },
        text: numbered && mark.kind !== 'barrier' ? `${all.indexOf(mark) + 1} ${mark.label}` : mark.label,
      }),
    )
    // What is set anew lies above the path.
    session.view?.setOverlay(marksGroup, [])
    session.view?.setOverlay(marksGroup, items)
  }

  /** False: no road is near enough. */
  const put =
    (kind: Mark['kind']) =>
    async (point: ScreenPoint, label = ''): Promise<boolean> => {
      if (!network || !session.view) throw new Error('No network is loaded')
      const [at, beside] = [point, { x: point.x + finger, y: point.y }].map(placed)
      const touched = wayAlong([at, beside], network.about.isOnEarth)[1]
      const place = network.nearest(at, Math.max(reach, touched))
      if (!place) return false
      marks.add({ kind, label, place: network.atNode(place, touched) })
      return true
    }

  /** With the weights that are asked for. */
  const roadsFor = async ({ weightName }: { weightName?: string }) =>
    network && weighedBy(network, session.data, source!, weightName)

  const pathThrough = (order: readonly Mark[], roads: RoadNetwork | null): FoundPath => {
    const nothing = { edges: [], length: 0, stations: order.length }
    const closed = barriers()
    const paths: Path[] = []
    for (const [n, { place }] of order.entries()) {
      if (!n) continue
      const path = roads?.path(order[n - 1].place, place, closed)
      if (!path) return nothing
      paths.push(path)
    }
    const stretches = paths.flatMap((path) => path.stretches)
    session.view?.setOverlay(
      pathGroup,
      paths.map((path) => ({
        geometry: { type: 'LineString', coordinates: shown(lineOf(path)) },
        style: pathLook,
      })),
    )
    visited = order
    drawMarks()
    return {
      edges: stretches.map(({ edge }) => network!.objectOf(edge)),
      length: paths.reduce((sum, { length }) => sum + length, 0),
      stations: order.length,
    }
  }

  return {
    /** Shows a network dataset on a map of its own, in place of the open one, and gets ready to find ways in it. */
    async load({ alias: wanted = '', server }: NetworkSource = {}, setting: NetworkSetting = {}) {
      const { networkDataset: dataset = '', tolerance = 0 } = setting
      const alias = server ? await openedAlias(session, server, wanted) : wanted
      const ref = await openedDataset(session, alias, dataset)
      const loaded = await openDatasetNetwork(session, files, sideWork, ref)
      session.replace(null)
      const link = { alias, server: ref.path, engineType: EngineType.PQB }
      const layer = addDatasetLayer(session, link, await session.data.dataset(ref))
      // Nobody has to save a map that began with this.
      session.replace(session.document)
      await session.closeDatasource('')
      network = loaded
      source = lastingRef(session, ref)
      reach = tolerance
      return { result: true, layerInfo: { path: layer.name } }
    },

    setStartPoint: put('start'),
    setEndPoint: put('end'),
    addNode: put('node'),
    addBarrierNode: put('barrier'),
    undo: () => marks.undo(),
    redo: () => marks.redo(),

    /** Through all stations as they were placed. Without a way there are no edges. */
    findPath: async (parameters: { weightName?: string } = {}, _flag = false): Promise<FoundPath> =>
      pathThrough(stations(), await roadsFor(parameters)),

    /** Through all stations on the shortest way: from the first one, to the end if one was set. */
    async findTSPPath(parameters: { weightName?: string } = {}, _flag = false): Promise<FoundPath> {
      const roads = await roadsFor(parameters)
      const all = stations()
      const places = all.map(({ place }) => place)
      const distances: number[][] = []
      for (const place of places) {
        distances.push(roads?.distances(place, places, barriers()) ?? [])
        // The map goes on answering meanwhile.
        await new Promise((resolve) => setTimeout(resolve))
      }
      const order = all.length > 1 && visitingOrder(distances, last('end') !== undefined)
      if (!order) return { edges: [], length: 0, stations: all.length }
      return pathThrough(
        order.map((place) => all[place]),
        roads,
      )
    },

    /** The stations stay. */
    async clearRoutes(): Promise<boolean> {
      session.view?.setOverlay(pathGroup, [])
      return true
    },
    async clear(): Promise<boolean> {
      marks.clear()
      return true
    },
  }
}

const lineOf = ({ stretches }: Path): Line =>
  stretches.flatMap(({ positions }, place) => (place ? positions.slice(1) : positions))
