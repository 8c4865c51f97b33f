import { type BaseMap, ConstOnline, isOwn } from '@/constants/ConstOnline'
import { type LanguagePack, words } from '@/language'

const { Baidu, Google, OSM } = ConstOnline

const titles: Readonly<Record<string, keyof LanguagePack['Application']>> = {
  [Baidu.DSParams.alias]: 'BAIDU_MAPS',
  [Google.DSParams.alias]: 'GOOGLE_MAPS',
}

/** Lists keep the name that a map had in its first language. Users give theirs a name of their own. */
export function baseMapTitle(map: BaseMap): string {
  if (isOwn(map)) return map.mapName
  const { alias } = map.DSParams
  const title = titles[alias]
  if (title) return words().Application[title]
  return alias === OSM.DSParams.alias ? 'OpenStreetMap' : map.mapName
}
