import type { ImageSourcePropType } from 'react-native'
import type { MapHeaderButton } from '@/constants/MapHeaderButton'
import type { MapTabs } from '@/constants/MapTabs'
import { type MapModule, store, useStore } from '@/store'
import { GLOBAL } from '@/utils/GLOBAL'

/** One button of the function toolbar. */
export interface MapFunction {
  type?: string
  title: string
  image?: ImageSourcePropType
  action(type?: string): unknown
}

/** What a map module does in its own way. Whatever one doesn't say is as with collecting. */
export interface MapWays {
  /** It begins in the camera's picture, and the map can be had in its place. */
  inCamera?: boolean
  /** What lies over its map besides the usual. */
  overMap?: readonly ('traffic' | 'routes' | 'themePreview')[]
  /** Buttons in the header of its map. */
  headerButtons?: readonly MapHeaderButton[]
  /** What the menu of a layer offers besides the usual. */
  layerMenu?: readonly ('collect' | 'style' | 'createTheme' | 'modifyTheme')[]
  /** Its layers aren't drawn into: nobody chooses whether they can be edited and snapped to. */
  hasFixedLayers?: boolean
  /** A tap on the picture of a layer leaves the current layer as it is. */
  keepsCurrentLayer?: boolean
  /** What a map without any layer gets when its layers are looked at: a base map by its place, the usual one, or none. */
  emptyMapGets?: number | 'usual' | 'nothing'
  /** How a new map begins. Without it there are none. */
  newMap?: 'empty' | 'fromTemplate'
  /** Plot symbols belong to its maps. */
  hasPlots?: boolean
  /** Saves what is open, where that is no map. False: it is as before. */
  save?(): Promise<boolean>
  /** Ends what is still under way, before the map is left. */
  endWork?(): Promise<void>
}

/** What the map's screens know of a map module. */
export interface ScreenModule extends MapModule {
  tabModules: readonly MapTabs[]
  ways: MapWays
  /** They make the functions in the order of their buttons. */
  functionModules: readonly (() => Promise<MapFunction>)[]
  /** The tile that opened it. */
  chunk?: { title: string }
}

export const useMapModule = (key: string): ScreenModule | undefined =>
  useStore(({ mapModules }) => mapModules.modules.find((module) => module.key === key) as ScreenModule)

/** The module that Home opened last. */
export const useCurrentMapModule = (): ScreenModule | undefined =>
  useStore(({ mapModules }) => mapModules.modules[mapModules.currentMapModule] as ScreenModule)

/** How the module of the open map goes about things. */
export function mapWays(): MapWays {
  const { modules } = store.getState().mapModules
  return (modules.find(({ key }) => key === GLOBAL.Type) as ScreenModule | undefined)?.ways ?? {}
}
