import { ConstPath } from '@/constants/ConstPath'
import { fileOperations } from '@/platform/files/fileOperations'

/** A list of maps, for whoever keeps one beside the guest's data. */
export interface MapInfo {
  data: { maps: { mapName: string; PQBName: string; plot: string[] }[] }[]
}

const mapInfo = `${ConstPath.CustomerPath}mapinfo.txt`

export const jsonUtil = {
  /** Whether a text is a record or a list; nothing for what is no text. */
  isJSON(text: unknown): boolean | undefined {
    if (typeof text !== 'string') return undefined
    try {
      return JSON.parse(text) instanceof Object
    } catch {
      return false
    }
  },

  readConfig: async (): Promise<MapInfo> => JSON.parse(await fileOperations.readFile(mapInfo)),
  getMapDatasource: async () => (await jsonUtil.readConfig()).data[0]?.maps,
  updateMapInfo: (info: MapInfo): Promise<boolean> => fileOperations.writeFile(mapInfo, JSON.stringify(info)),
  /** Adds a map to the list. */
  saveMapInfo(info: MapInfo, mapName: string, datasourceName: string): Promise<boolean> {
    info.data[0]?.maps.push({ mapName: `${mapName}.xml`, PQBName: datasourceName, plot: ['TY.plot'] })
    return jsonUtil.updateMapInfo(info)
  },
}
