import type { LoadingOptions } from '@/components/Loading'
import type { FloorListHandle } from '../navigation/plannedRoute'
import type { RouteOnMap } from '../navigation/routeOnMap'
import type { DialogsOnMap } from './dialogsOnMap'

/** What the tools of a map may ask of the screen that shows it. */
export interface MapScreen extends RouteOnMap, DialogsOnMap {
  /** True gives the map the whole screen, false brings everything around it back. Without a value it changes. */
  showFullMap(full?: boolean): void
  existFullMap(): void
  setContainerLoading(visible: boolean, text?: string, options?: LoadingOptions): void
  /** Asks whether the map is to be saved. `next` follows once it is saved or given up. */
  setSaveViewVisible(
    visible: boolean,
    setLoading?: MapScreen['setContainerLoading'] | null,
    next?: () => unknown,
  ): void
  /** Once the user's marks lie on the map, and the layer that takes new ones is the current one. */
  marksShown(): Promise<void>
  /** The floors of the building in view; nothing where the map has no list of them. */
  getFloorListView(): FloorListHandle | null | undefined
  /** Says which floor the map shows, empty without one. `done` follows when that is another one than before. */
  changeFloorID(floor?: string, done?: () => void): void
  /** What the map is there for, in the words of whoever has opened it or of a tool. */
  mapType: string
  setMapType(type: string): void
  /** Makes a new datasource in the account's folder. What is collected next goes there. */
  initCollectorDatasource(): Promise<void>
  /** The result of a measurement, in large letters over the map. */
  showMeasureResult(show: boolean, result?: string | number): void
  /** The camera's picture in place of the map, or the map again. Without a value it changes. */
  switchAr(on?: boolean): Promise<void>
  /**
   * True takes the camera's picture away, so that the page which is about to open has the camera. It comes back by itself
   * with the map: such a page needn't give it back.
   */
  removeAIDetect(gone: boolean): void
  /** Selected objects go to the store, and to the tool that waits for them. */
  addGeometrySelectedListener(): Promise<void>
  removeGeometrySelectedListener(): Promise<void>
}
