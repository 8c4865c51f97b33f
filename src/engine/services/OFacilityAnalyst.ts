import { files as deviceFiles, type FileService } from '@/platform/files/files'
import { openDatasetNetwork } from '../roads/openDatasetNetwork'
import type { RoadNetwork } from '../roads/RoadNetwork'
import type { Session } from '../session'
import { documentOf } from '../session/place'
import type { ScreenPoint } from '../view/types'
import { createSideWork } from '../worker/sideWork'
import { geographic } from './gestures'
import type { FoundPath, NetworkSetting, NetworkSource } from './OTransportationAnalyst'

/** Asks a network of pipes or cables what hangs together. Nodes and edges are numbered as in its dataset: from 1. */
export function createOFacilityAnalyst(
  session: Session,
  files: FileService = deviceFiles,
  sideWork = createSideWork(session.data, files),
) {
  let network: RoadNetwork | null = null
  let reach = 0
  let [start, end] = [-1, -1]
  const loaded = (): RoadNetwork => {
    if (!network) throw new Error('No network is loaded')
    return network
  }
  /** The node nearest to a point of the screen, or −1. */
  const nodeAt = (point: ScreenPoint): number => {
    if (!session.view) throw new Error('No map is on the screen')
    const place = loaded().nearest(geographic(documentOf(session), session.view.toMap(point)), reach)
    return place ? loaded().nodeOf(place) + 1 : -1
  }

  return {
    async load({ alias = '', server }: NetworkSource = {}, setting: NetworkSetting = {}) {
      const { networkDataset: dataset = '', tolerance = 0 } = setting
      await session.openDatasource(alias, server)
      network = await openDatasetNetwork(session, files, sideWork, { path: session.path(alias)!, dataset })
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
      _weight = 'Length',
      _flag = true,
    ): Promise<Omit<FoundPath, 'stations'>> {
      const ends = [from < 0 ? start : from, to < 0 ? end : to].map((node) => loaded().placeOf(node - 1))
      const path = ends[0] && ends[1] && loaded().path(ends[0], ends[1])
      if (!path) return { edges: [], length: 0 }
      return { edges: path.stretches.map(({ edge }) => edge + 1), length: path.length }
    },
    async findConnectedEdgesFromNodes(nodes: number[] = []): Promise<{ edges: number[] }> {
      const edges = loaded().connectedEdges(nodes.map((node) => node - 1))
      return { edges: edges.map((edge) => edge + 1) }
    },
    async clear(): Promise<boolean> {
      ;[start, end] = [-1, -1]
      return true
    },
  }
}
