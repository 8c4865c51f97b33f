import { ConstOnline, isOwn } from '@/constants/ConstOnline'
import { type LanguagePack, words } from '@/language'
import { accountBaseMaps, store } from '@/store'
import { baseMapTitle } from './baseMapTitle'

/** The layers of known services, by what the engine calls them. Names that stand on a map of their own go with it. */
const known: Readonly<Record<string, keyof LanguagePack['Application']>> = {
  'roadmap@GoogleMaps': 'GOOGLE_ROADMAP',
  'satellite@GoogleMaps': 'GOOGLE_SATELLITE',
  'terrain@GoogleMaps': 'GOOGLE_TERRAIN',
  'hybrid@GoogleMaps': 'GOOGLE_HYBRID',
  'TrafficMap@BaiduMap': 'BAIDU_MAPS',
  'roadmap_cn@bingMap': 'BING_MAPS',
  'vec@tianditu': 'TIANDITU',
  'cva@tiandituCN': 'TIANDITU',
  'eva@tiandituEN': 'TIANDITU',
  'img@tiandituImg': 'TIANDITU_IMAGE',
  'cia@tiandituImgCN': 'TIANDITU_IMAGE',
  'eia@tiandituImgEN': 'TIANDITU_IMAGE',
  'ter@tiandituTer': 'TIANDITU_TERRAIN',
  'cta@tiandituTerCN': 'TIANDITU_TERRAIN',
}

/** What people call the layer of an online map. Nothing where the engine's name for it belongs to no map that they chose. */
export function onlineLayerTitle(layerName: string): string | undefined {
  if (layerName === 'Standard@OpenStreetMaps') return baseMapTitle(ConstOnline.OSM)
  const text = known[layerName]
  if (text) return words().Application[text]
  return accountBaseMaps(store.getState())
    .filter(isOwn)
    .find((map) => map.layerName === layerName)?.mapName
}
