import { type BaseMap, ConstOnline, isOwn } from '@/constants/ConstOnline'
import { type LanguagePack, words } from '@/language'

const { Baidu, Google, BingMap, OSM } = ConstOnline

const titles: Readonly<Record<string, keyof LanguagePack['Application']>> = {
  [Baidu.DSParams.alias]: 'BAIDU_MAPS',
  [Google.DSParams.alias]: 'GOOGLE_MAPS',
  [BingMap.DSParams.alias]: 'BING_MAPS',
}

/** What people call the service of an online map that the application knows. */
export function serviceTitle(alias: string): string | undefined {
  const title = titles[alias]
  if (title) return words().Application[title]
  return alias === OSM.DSParams.alias ? 'OpenStreetMap' : undefined
}

/** Lists keep the name that a map had in its first language. Users give theirs a name of their own. */
export const baseMapTitle = (map: BaseMap): string =>
  (isOwn(map) ? undefined : serviceTitle(map.DSParams.alias)) ?? map.mapName
