/*
 * Gathers the map service, its helpers, the file access and a function that shows a map into one
 * object on the window.
 */
import { ConfigUtils, DatasetType, OMap } from '../../src/bridge/EngineBridge'
import { engine } from '../../src/bridge/engine'
import { files } from '../../src/platform/files/files'
import { showMap } from './parts/showMap'

/** The map service in a page without screens. */
const maps = {
  OMap,
  ConfigUtils,
  DatasetType,
  files,
  engine,
  showView: showMap,
}
export type Maps = typeof maps
;(window as unknown as { maps: Maps }).maps = maps
