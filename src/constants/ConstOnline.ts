import { EngineType } from '@/bridge/EngineBridge'
import { mapServers } from './mapServers'
import { openMaps } from './openMaps'

/** An online map that can lie under the user's data. */
export interface BaseMap {
  type: 'Datasource'
  DSParams: { server: string; engineType: EngineType; alias: string; driver?: string }
  /** Which of the source's datasets becomes the layer. */
  layerIndex: number
  /** What lists call it. */
  mapName: string
}

/** One that a user has added. */
export interface OwnBaseMap extends BaseMap {
  DSParams: BaseMap['DSParams'] & { layerIndex: number }
  /** The layer that it becomes in a map. */
  layerName: string
  userAdd: true
}

export const isOwn = (map: BaseMap): map is OwnBaseMap => 'userAdd' in map && map.userAdd === true

function source(
  engineType: EngineType,
  alias: string,
  server: string,
  mapName: string,
  layerIndex = 0,
): BaseMap {
  return { type: 'Datasource', DSParams: { server, engineType, alias }, layerIndex, mapName }
}

function national(alias: string, server: string, mapName: string): BaseMap {
  const { DSParams, ...rest } = source(EngineType.OGC, alias, server, mapName)
  return { ...rest, DSParams: { ...DSParams, driver: 'WMTS' } }
}

/** A map whose address says all. */
const plain = (name: string, address: string) => source(EngineType.OGC, name, address, name)

const open = (alias: string, set: string, mapName: string) =>
  national(alias, `${mapServers.national}/${set}/wmts?DPI=96`, mapName)

/** The engine takes the key out of the address before it keeps that anywhere. */
const withKey = (alias: string, set: string) => {
  const key = mapServers.nationalKey && `&tk=${encodeURIComponent(mapServers.nationalKey)}`
  return national(alias, `${mapServers.nationalWithKey}/${set}/wmts?dpi=96${key}`, alias)
}

/** The online maps that the application knows. A list holds the map and its words. */
export const ConstOnline = {
  TD: [open('TD', 'vec_w', '墨卡托'), open('TDWZ', 'cva_w', '墨卡托文字标注')],
  TDJWD: [open('TDJWD', 'vec_c', '经纬度'), open('TDJWDWZ', 'cva_c', '经纬度文字标注')],
  TDYX: open('TDYX', 'img_c', '影像经纬度'),
  TDYXM: open('TDYXM', 'img_w', '影像墨卡托'),
  TDQ: open('TDQ', 'ter_c', '全球地形'),
  Baidu: source(EngineType.BaiDu, 'BaiduMap', mapServers.baidu, '百度地图'),
  Google: source(EngineType.GoogleMaps, 'GoogleMaps', `${mapServers.google}/maps`, 'GOOGLE地图', 3),
  BingMap: source(EngineType.BingMaps, 'bingMap', `${mapServers.bing}/ditu`, 'Bing地图'),
  OSM: source(EngineType.OpenStreetMaps, 'OpenStreetMaps', mapServers.openStreetMap, 'OSM'),
  Sentinel2: plain('Sentinel-2 cloudless', openMaps.fromAbove.address),
  OpenTopoMap: plain('OpenTopoMap', openMaps.terrain.address),
  OrvaneCloud: source(EngineType.OrvaneCloud, 'OrvaneCloud', mapServers.orvaneCloud, 'OrvaneCloud'),
  TrafficMap: source(
    EngineType.Rest,
    'TrafficMap',
    `${mapServers.online}/tolvik/services/traffic/rest/maps/tencent`,
    'TrafficMap',
  ),
  tianditu: withKey('tianditu', 'vec_c'),
  tiandituCN: withKey('tiandituCN', 'cva_c'),
  tiandituEN: withKey('tiandituEN', 'eva_c'),
  tiandituImg: withKey('tiandituImg', 'img_c'),
  tiandituImgCN: withKey('tiandituImgCN', 'cia_c'),
  tiandituImgEN: withKey('tiandituImgEN', 'eia_c'),
  tiandituTer: withKey('tiandituTer', 'ter_c'),
  tiandituTerCN: withKey('tiandituTerCN', 'cta_c'),
} satisfies Record<string, BaseMap | BaseMap[]>
