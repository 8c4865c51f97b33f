import { EngineType } from '@/bridge/EngineBridge'
import { type BaseMap, ConstOnline } from './ConstOnline'
import { mapServers } from './mapServers'
import { openMaps } from './openMaps'

const { nationalWithKey, nationalKey } = mapServers

const mapOf = ({ DSParams }: BaseMap, dataset = DSParams.alias) => ({ link: DSParams, dataset })
const streets = mapOf(ConstOnline.OSM, 'Standard')
const terrain = mapOf(ConstOnline.OpenTopoMap)
const fromAbove = mapOf(ConstOnline.Sentinel2)

/**
 * Tiles of maps whose server alone doesn't tell how to ask for them, by kind of source and dataset. An edition that has
 * a contract with a provider adds its maps, such as `[`${EngineType.GoogleMaps}/satellite`]`.
 */
export const mapTiles = {
  addresses: {
    [`${EngineType.OpenStreetMaps}/${streets.dataset}`]: openMaps.streets,
    [`${EngineType.OGC}/${terrain.dataset}`]: openMaps.terrain,
    [`${EngineType.OGC}/${fromAbove.dataset}`]: openMaps.fromAbove,
  },
  /** What maps begin with where the source that they name isn't set. Words alone have nothing to lie on there. */
  standIns: {
    ...{ roadmap: streets, roadmap_cn: streets, vec: streets, quanguo: streets, TrafficMap: streets },
    ...{ satellite: fromAbove, hybrid: fromAbove, img: fromAbove },
    ...{ terrain, ter: terrain },
    ...{ cva: null, eva: null, cia: null, eia: null, cta: null },
  },
  /** Both kinds of pictures that a scene's globe can wear. */
  scenePictures: { 1: mapOf(ConstOnline.tiandituImg, 'img'), 2: mapOf(ConstOnline.BingMap, 'satellite') },
  /** Maps are saved without the key, so one that is opened again has to find it here. */
  keys: nationalKey ? { [new URL(nationalWithKey).host]: { tk: nationalKey } } : {},
}
