import { findText, words } from '@/language'
import type { SceneLayer } from '@/store'

/** How a layer of a scene is called for its user. One of the account's data bears the name "Terrain@Tovela". */
export function sceneLayerTitle({ name }: Pick<SceneLayer, 'name'>): string {
  const { WORLD_ON_DEVICE, TIANDITU, BING_MAPS } = words().Application
  return (
    findText({ World: WORLD_ON_DEVICE, TianDiTu: TIANDITU, BingMap: BING_MAPS }, name) ??
    name.replace(/^(.+)@([^@]+)$/, '$1 ($2)')
  )
}
