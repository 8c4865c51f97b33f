import { useSyncExternalStore } from 'react'
import type { NavigationData } from '@/bridge/EngineBridge'
import { createListeners } from '@/platform/listeners'
import type { PathSegment } from './roadRows'

/** What somebody has chosen to be guided by, and what the present route was found in. */
export interface NavigationDataSelection {
  selectedDatasources: NavigationData[]
  selectedDatasets: NavigationData[]
  currentDatasource: NavigationData[]
  currentDataset: Partial<NavigationData>
  /** Nobody has selected these: the last search has taken them. */
  isAutomatic?: boolean
}

/** The route that was found: what to do along it, and its metres. */
export interface NavPathInfo {
  path: readonly PathSegment[]
  pathLength: { length: number }
}

const noPath: NavPathInfo = { path: [], pathLength: { length: 0 } }
const noData = (): NavigationDataSelection => ({
  selectedDatasources: [],
  selectedDatasets: [],
  currentDatasource: [],
  currentDataset: {},
})

let info = noPath
let data = noData()
const listeners = createListeners()

/** The route on the open map, as the planner and the panels over the map pass it on. */
export const routeOnMap = {
  /** Without a value there is none any more. */
  changeNavPathInfo(next = noPath): void {
    info = next
    listeners.tell()
  },
  getNavigationDatas: () => data,
  setNavigationDatas(next = noData()): void {
    data = next
  },
}

export type RouteOnMap = typeof routeOnMap

export const useNavPathInfo = () => useSyncExternalStore(listeners.add, () => info)
