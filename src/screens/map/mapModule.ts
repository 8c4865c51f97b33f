import type { ImageSourcePropType } from 'react-native'
import type { MapTabs } from '@/constants/MapTabs'
import { type MapModule, useStore } from '@/store'

/** One button of the function toolbar. */
export interface MapFunction {
  type?: string
  title: string
  image?: ImageSourcePropType
  action(type?: string): unknown
}

/** What the map's screens know of a map module. */
export interface ScreenModule extends MapModule {
  tabModules: readonly MapTabs[]
  headerButtons?: readonly string[]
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
