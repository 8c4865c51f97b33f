import { findText, words } from '@/language'
import type { SceneLayer } from '@/store'

/** How a layer of a scene is called for its user. */
export function sceneLayerTitle({ name }: SceneLayer): string {
  const { WORLD_ON_DEVICE, TIANDITU, BING_MAPS } = words().Application
  return findText({ World: WORLD_ON_DEVICE, TianDiTu: TIANDITU, BingMap: BING_MAPS }, name) ?? name
}
