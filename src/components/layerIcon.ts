import { getLayerIconByType, getLayerWhiteIconByType } from '@/assets'
import { isDark } from './look'

/** The picture of a kind of dataset, to lie on a page. */
export const layerIcon = isDark ? getLayerWhiteIconByType : getLayerIconByType
