import { useSyncExternalStore } from 'react'
import type { NavigationData } from '@/bridge/EngineBridge'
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
const listeners = new Set<() => void>()

/** The route on the open map, as the planner and the panels over the map pass it on. */
export const routeOnMap = {
  /** Without a value there is none any more. */
  changeNavPathInfo(next = noPath): void {
    info = next
    for (const listener of listeners) listener()
  },
  getNavigationDatas: () => data,
  setNavigationDatas(next = noData()): void {
    data = next
  },
}

export type RouteOnMap = typeof routeOnMap

const subscribe = (listener: () => void) => {
  listeners.add(listener)
  return () => listeners.delete(listener)
}

export const useNavPathInfo = () => useSyncExternalStore(subscribe, () => info)
