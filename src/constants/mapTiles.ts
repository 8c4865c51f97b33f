import { EngineType } from '@/bridge/EngineBridge'
import { mapServers } from './mapServers'

const { nationalWithKey, nationalKey } = mapServers

/**
 * Tiles of maps whose server alone doesn't tell how to ask for them, by kind of source and dataset. What isn't listed
 * shows OpenStreetMap. Such as `[`${EngineType.GoogleMaps}/satellite`]` for an edition that has pictures from above.
 */
export const mapTiles = {
  addresses: {
    [`${EngineType.GoogleMaps}/terrain`]: {
      address: 'https://tile.opentopomap.org/{z}/{x}/{y}.png',
      deepest: 17,
      credit: '© OpenStreetMap contributors, SRTM | © OpenTopoMap (CC-BY-SA)',
    },
  },
  /** Maps are saved without the key, so one that is opened again has to find it here. */
  keys: nationalKey ? { [new URL(nationalWithKey).host]: { tk: nationalKey } } : {},
}
