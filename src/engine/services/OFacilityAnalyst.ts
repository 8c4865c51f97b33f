/*
 * Finds paths, connected edges and the edges up or down the flow in a network dataset. load has to
 * come first: it keeps the network, its source and the reach of a touch for the calls that follow.
 * Callers' node numbers are one higher than the network's own, and edges are handed out as object
 * numbers.
 */
import { files as deviceFiles, type FileService } from '@/platform/files/files'
import type { DatasetRef } from '../data/types'
import { nodeDataset, nodesOf } from '../roads/networkNodes'
import { openDatasetNetwork } from '../roads/openDatasetNetwork'
import type { RoadNetwork } from '../roads/RoadNetwork'
import { weighedBy } from '../roads/weighedBy'
import type { Session } from '../session'
import { lastingRef } from '../session/lastingRef'
import { documentOf } from '../session/place'
import type { ScreenPoint } from '../view/types'
import { createSideWork } from '../worker/sideWork'
import { geographic } from './gestures'
import type { FoundPath, NetworkSetting, NetworkSource } from './OTransportationAnalyst'

/** Asks a network of pipes or cables what hangs together. Nodes are numbered from 1, edges are objects of its dataset. */
export function createOFacilityAnalyst(
  session: Session,
  files: FileService = deviceFiles,
  sideWork = createSideWork(session.data, files),
) {
  let network: RoadNetwork | null = null
  let source: DatasetRef | undefined
  let reach = 0
  // Negative means that no point is set. Both are node numbers as callers see them, from 1.
  let [start, end] = [-1, -1]
  const loaded = (): RoadNetwork => {
    if (!network) throw new Error('No network is loaded')
    return network
  }
  /** The node nearest to a point of the screen, or −1. */
  const nodeAt = (point: ScreenPoint): number => {
    if (!session.view) throw new Error('No map is on the screen')
    const { about } = loaded()
    // The touch arrives in the open map's coordinates. A network on the earth is searched in
    // geographic ones, so the point is converted before the search.
    const touched = session.view.toMap(point)
    const place = loaded().nearest(
      about.isOnEarth ? geographic(documentOf(session), touched) : touched,
      reach,
    )
    // The network's node 0 leaves as 1, which keeps −1 free for a touch with nothing within reach.
    return place ? loaded().nodeOf(place) + 1 : -1
  }

  const objects = (edges: number[]) => ({ edges: edges.map((edge) => loaded().objectOf(edge)) })

  return {
    async load({ alias = '', server }: NetworkSource = {}, setting: NetworkSetting = {}) {
      const { networkDataset: dataset = '', tolerance = 0 } = setting
      await session.openDatasource(alias, server)
      // The path is known only after the datasource has been opened above.
      const ref = { path: session.path(alias)!, dataset }
      network = await openDatasetNetwork(session, files, sideWork, ref)
      const { datasets } = await session.data.datasource(ref.path)
      // Whoever sees nodes on the map asks about them by the numbers that they have there.
      if (datasets.some(({ name }) => name === nodesOf(dataset))) await nodeDataset(session, ref, network)
      source = lastingRef(session, ref)
      reach = tolerance
      return { result: true }
    },
    setStartPoint: async (point: ScreenPoint): Promise<number> => {
      start = nodeAt(point)
      return start
    },
    setEndPoint: async (point: ScreenPoint): Promise<number> => {
      end = nodeAt(point)
      return end
    },
    /** Without nodes it goes between the points that were set. */
    async findPathFromNodes(
      from = -1,
      to = -1,
      weight = 'Length',
      _flag = true,
    ): Promise<Omit<FoundPath, 'stations'>> {
      const pipes = await weighedBy(loaded(), session.data, source!, weight)
      // Node 5 becomes the network's 4. With from = −1 and a start point at node 7, the search
      // begins at 6.
      const ends = [from < 0 ? start : from, to < 0 ? end : to].map((node) => pipes.placeOf(node - 1))
      const path = ends[0] && ends[1] && pipes.path(ends[0], ends[1])
      // A missing end and two ends without a connection look the same to the caller: no edges and
      // length 0, not an error.
      if (!path) return { edges: [], length: 0 }
      return { edges: path.stretches.map(({ edge }) => pipes.objectOf(edge)), length: path.length }
    },
    async findConnectedEdgesFromNodes(nodes: number[] = []): Promise<{ edges: number[] }> {
      const edges = loaded().connectedEdges(nodes.map((node) => node - 1))
      return objects(edges)
    },
    /** The edges from which the flow comes to a node. It runs as the edges were drawn. */
    traceUpFromNode: async (node: number, _weight = 'length', _flag = true): Promise<{ edges: number[] }> =>
      objects(loaded().edgesAlong(node - 1, 'up')),
    traceDownFromNode: async (node: number, _weight = 'length', _flag = true): Promise<{ edges: number[] }> =>
      objects(loaded().edgesAlong(node - 1, 'down')),
    // Drops the network too, so that queries throw until the next load.
    async dispose(): Promise<boolean> {
      network = null
      ;[start, end] = [-1, -1]
      return true
    },
    // Forgets the two points only; the network stays loaded.
    async clear(): Promise<boolean> {
      ;[start, end] = [-1, -1]
      return true
    },
  }
}
