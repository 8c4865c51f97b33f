import type { ComponentType } from 'react'
import type { RouteName } from './routes'

/** Pages inside the main tabs and the map stacks, besides those of the root stack. */
type InnerPage =
  | 'Home'
  | 'Friend'
  | 'Find'
  | 'Mine'
  | 'MapView'
  | 'LayerAttribute'
  | 'MapSetting'
  | 'Map3D'
  | 'LayerAttribute3D'
  | 'Map3DSetting'
  | 'Chat'

export type PageName = RouteName | InnerPage

/** Where each page is. It is fetched when it is first opened; a page that has no line here isn't built yet. */
export const pages: Partial<Record<PageName, () => Promise<ComponentType>>> = {
  MapView: async () => (await import('./pages/PlainMap')).PlainMap,
}
