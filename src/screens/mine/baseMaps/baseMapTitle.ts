import { type BaseMap, ConstOnline, isOwn } from '@/constants/ConstOnline'
import { type LanguagePack, words } from '@/language'

const { Baidu, Google } = ConstOnline

const titles: Readonly<Record<string, keyof LanguagePack['Application']>> = {
  [Baidu.DSParams.alias]: 'BAIDU_MAPS',
  [Google.DSParams.alias]: 'GOOGLE_MAPS',
}

/** Lists keep the name that a map had in its first language. Users give theirs a name of their own. */
export function baseMapTitle(map: BaseMap): string {
  const title = isOwn(map) ? undefined : titles[map.DSParams.alias]
  return title ? words().Application[title] : map.mapName
}
