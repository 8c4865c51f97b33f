import {
  getLayerIconByType,
  getLayerWhiteIconByType,
  getThemeAssets,
  getThemeIconByType,
  getThemeWhiteIconByType,
} from '@/assets'
import type { LayerRecord } from '@/bridge/EngineBridge'
import { isDark } from './look'

/** The picture of a kind of dataset, to lie on a page. */
export const layerIcon = isDark ? getLayerWhiteIconByType : getLayerIconByType

/** The picture of a layer: of its theme, else of its kind. Light ones are for a dark ground. */
export function iconOfLayer(
  { type = 'unknown', themeType = 0, isHeatmap }: Partial<LayerRecord>,
  isLight = isDark,
) {
  const { heatmap, heatmap_selected } = getThemeAssets().themeType
  if (themeType > 0) return (isLight ? getThemeWhiteIconByType : getThemeIconByType)(themeType)
  if (isHeatmap) return isLight ? heatmap_selected : heatmap
  return (isLight ? getLayerWhiteIconByType : getLayerIconByType)(type)
}
