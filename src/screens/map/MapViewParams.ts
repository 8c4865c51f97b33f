import type { BaseMap } from '@/constants/ConstOnline'

/** Something that a map screen opens. */
export type WorkspaceDataEntry =
  | { type: 'Workspace'; DSParams: { server: string } }
  | ({ type: 'Map'; path: string; name: string } & Record<string, unknown>)
  | BaseMap

/** What the map screen is opened with. It reads them once. */
export interface MapViewParams {
  /** The kind of map module; the one that Home opened last by default. */
  type?: string
  /** What it is there for: tools read it, and may change it. */
  mapType?: string
  /** A sample or a preview: it can only be looked at, and nobody is asked to save it. */
  isExample?: boolean
  noLegend?: boolean
  /** Opened one after the other; the account's default workspace when missing. */
  wsData?: WorkspaceDataEntry | (WorkspaceDataEntry | null)[]
  /** A place to mark as long as the map is open. */
  showMarker?: { longitude: number; latitude: number }
  mapTitle?: string
  /** The map comes up, or to the front, without its buttons to zoom. */
  hideMapController?: boolean
  /** The first press of back runs it in place of leaving. */
  backAction?: (screen: { showFullMap(full?: boolean): void }) => unknown
}
